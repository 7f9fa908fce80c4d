// The colour is added to the picture's own: black leaves it as it is.
void main() {
    vec4 own = Picture();
    pixel = own * tint.a;
    pixel.rgb += tint.rgb * own.a;
}
