// A meadow as it is painted: paths in red, lusher grass in green, and sand around the blue of the water.
uniform sampler2D _PainterTexture;
uniform mat4 _PainterTransform;

// 1 where there is more paint than that, and the pixels on the edge are in between.
float Inside(float paint, float edge) { return clamp((paint - edge) / max(fwidth(paint), 0.001) + 0.5, 0.0, 1.0); }

void main() {
    vec3 paint = texture(_PainterTexture, (_PainterTransform * vec4(world, 1)).xy).rgb;
    vec2 cell = floor(world.xz);
    vec3 color = mix(vec3(0.612, 0.812, 0.353), vec3(0.588, 0.792, 0.329), mod(cell.x + cell.y, 2.0));
    color = mix(color, vec3(0.525, 0.745, 0.275), Inside(paint.g, 0.4));
    color = mix(color, vec3(0.890, 0.769, 0.553), Inside(paint.r, 0.32));
    color = mix(color, vec3(0.933, 0.839, 0.651), Inside(paint.r, 0.5));
    color = mix(color, vec3(0.949, 0.875, 0.651), Inside(paint.b, 0.2));
    pixel = vec4(color, 1) * tint;
}
