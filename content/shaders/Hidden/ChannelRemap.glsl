// Column i says where channel i goes.
uniform mat4 _RemapMatrix;

void main() { pixel = _RemapMatrix * Picture(); }
