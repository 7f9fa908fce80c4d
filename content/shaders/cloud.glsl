// Draws a cloud that never hides what the player is working on: it thins out towards the middle of the screen, and it
// fades away when the camera zooms in.

#ifdef VERTEX
out vec2 onScreen;

void main() {
    Place(vertexPosition);
    onScreen = gl_Position.xy / gl_Position.w;
    // Half of the view's shorter side, in cells.
    float reach = 1.0 / max(length(vec3(view[0].x, view[1].x, view[2].x)), length(vec3(view[0].y, view[1].y, view[2].y)));
    tint *= smoothstep(5.0, 11.0, reach);
}
#else
in vec2 onScreen;

void main() { pixel = Picture() * tint * mix(0.12, 1.0, smoothstep(0.35, 1.05, length(onScreen))); }
#endif
