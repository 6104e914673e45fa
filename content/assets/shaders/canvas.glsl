// What all shaders of canvases share. One that includes this adds a pass, and a fragment stage that writes a
// premultiplied colour: see canvas_desaturation.shader.
#pragma queue transparent
// The canvas switches these on only if a draw call needs that texture.
#pragma keywords SPRITES GLYPHS

uniform vec4 _Color = vec4(1);
uniform sampler2D _MainTex = white;
uniform sampler2D _GlyphTex;

// The texture coordinates, which for a sprite are those of the atlas, and then a glyph's edge and slope.
VARYING vec4 vUv;
VARYING vec4 vColor;

#ifdef VERTEX
void main() {
  gl_Position = _ViewProjection * _ObjectToWorld * vec4(aPosition, 1);
  vUv = aUv0;
  vec4 color = aColor * _Color;
  vColor = vec4(color.rgb * color.a, color.a);
}
#else
float GlyphCoverage() {
  float depth = textureLod(_GlyphTex, vUv.xy, 0.0).r;
  // How much the distance changes across one pixel of the screen, so that edges are one pixel wide at any scale.
  // Comparing neighbouring pixels' distances instead would make thin strokes ragged, since they peak in between.
  float pixel = vUv.w * length(vec4(dFdx(vUv.xy), dFdy(vUv.xy))) * 0.7071;
  // In tiny text, the edge mustn't be blurred beyond the distance 0, or the glyph's whole rectangle would show.
  return clamp((depth - vUv.z) / (min(pixel, 2.0 * vUv.z) + 1e-4) + 0.5, 0.0, 1.0);
}

// The sprite or glyph, without the graphic's colour.
vec4 CanvasShape() {
#if defined(SPRITES) && defined(GLYPHS)
  float coverage = GlyphCoverage();
  vec4 sprite = texture(_MainTex, vUv.xy);
  return vUv.z > 0.0 ? vec4(coverage) : sprite;
#elif defined(GLYPHS)
  return vec4(GlyphCoverage());
#elif defined(SPRITES)
  return texture(_MainTex, vUv.xy);
#else
  return vec4(1);
#endif
}

vec4 CanvasColor() { return vColor * CanvasShape(); }
#endif
