const SEQUENCE = /^<svg\b[^>]*\bmermaid-sequence\b/
/** An area behind participants or messages. Colours that see through already, and the theme's own, stay as they are. */
const AREA =
  /<rect class="rect"(?=[^>]* fill="(?!none|transparent|var\(|rgba|hsla|#(?:[\da-f]{4}|[\da-f]{8})")[^"]+")/gi
const TINT = 0.2

/**
 * Areas that a sequence diagram colours as a tint of that colour. Words of the theme stand on them, which are dark on a
 * light page and light on a dark one, so no full colour suits both.
 */
const withTintedAreas = (svg: string): string =>
  SEQUENCE.test(svg) ? svg.replace(AREA, `$& fill-opacity="${TINT}"`) : svg

/** The drawing in colours that can be told from the page, and from the words on them. */
export function withReadableColors(svg: string, theme: string): string {
  const tinted = withTintedAreas(svg)
  // Streams darken what they cross, which on a dark page leaves nothing to see.
  return theme === 'dark'
    ? tinted.replaceAll('style="mix-blend-mode:multiply"', 'style="mix-blend-mode:screen"')
    : tinted
}
