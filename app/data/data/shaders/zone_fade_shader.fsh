// Paper against a lamp: it is thinnest within the inner radius, and whole beyond the outer one. Radii are shares of its width.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform vec2 fadingCenterPosition;
uniform vec2 coordKoef;
uniform float innerOpacity;
uniform float innerRadius;
uniform float outerRadius;

void main() {
    float away = length((v_texCoord - fadingCenterPosition) * coordKoef) / coordKoef.x;
    float opacity = mix(innerOpacity, 1.0, clamp((away - innerRadius) / max(outerRadius - innerRadius, 0.001), 0.0, 1.0));
    gl_FragColor = v_color * texture2D(u_texture, v_texCoord) * opacity;
}
