// Old glass: the picture shows what mirrors in it, another one what lies behind, bent by the waves in the pane.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform sampler2D behind;
uniform vec2 waves;
uniform float clearness;

void main() {
    vec2 bent = v_texCoord + waves * sin(v_texCoord.yx * 40.0);
    gl_FragColor = v_color * mix(texture2D(u_texture, v_texCoord), texture2D(behind, bent), clearness);
}
