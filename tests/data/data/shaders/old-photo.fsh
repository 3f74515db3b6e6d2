// Brown and white, as far as the strength from 0 to 1 says.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float strength;

void main() {
    vec4 colour = v_color * texture2D(u_texture, v_texCoord);
    float light = dot(colour.rgb, vec3(0.35, 0.55, 0.1));
    gl_FragColor = vec4(mix(colour.rgb, light * vec3(1.0, 0.82, 0.6), strength), colour.a);
}
