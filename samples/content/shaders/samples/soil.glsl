// Earth that gets darker as it gets wet.
uniform float wet;

void main() {
    pixel = Picture() * tint;
    pixel.rgb *= mix(vec3(1), vec3(0.66, 0.68, 0.74), wet);
}
