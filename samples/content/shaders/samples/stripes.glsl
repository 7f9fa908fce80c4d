// Slow stripes over land that is for sale.
uniform float time;

void main() {
    float place = (world.x + 0.08 * time) * 2.0, width = fwidth(place);
    float distance = abs(fract(place) - 0.5) - 0.25;
    pixel = 0.4 * tint * clamp(distance / width + 0.5, 0.0, 1.0);
}
