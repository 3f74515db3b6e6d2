// A spotlight doubles what it is multiplied with, so a half is no spotlight at all.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float opacity;

void main() { gl_FragColor = mix(vec4(0.5), texture2D(u_texture, v_texCoord), opacity); }
