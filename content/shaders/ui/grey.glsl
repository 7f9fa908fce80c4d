void main() {
    pixel = Picture() * tint;
    pixel.rgb = vec3(dot(pixel.rgb, vec3(0.3, 0.59, 0.11)));
}
