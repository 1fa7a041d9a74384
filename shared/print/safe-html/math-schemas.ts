/*
 * Builds two allowlists for `hast-util-sanitize` from plain lists of words, one for MathML and one
 * for SVG. Within a list every element may carry every attribute, so a name that is added holds
 * for all of them. An element that isn't listed loses its tag but keeps its content, unless
 * `strip` names it. `protocols` is empty, so values aren't checked as addresses: an attribute such
 * as `href` would pass with any scheme once it was listed.
 */
import type { Schema } from 'hast-util-sanitize'

/**
 * Line breaks count as blanks, so a list may run over several lines.
 */
const words = (text: string): string[] => text.trim().split(/\s+/)

/** Each of these elements with each of these attributes, and nothing else. */
const schemaOf = (elements: string, attributes: string, strip: string[]) =>
  ({
    tagNames: words(elements),
    attributes: Object.fromEntries(words(elements).map((name) => [name, words(attributes)])),
    strip,
    required: {},
    protocols: {},
    clobber: [],
    clobberPrefix: '',
  }) satisfies Schema

/** Formulas as text. Attributes are named as in the tree, where some are written together. */
export const MATHML_SCHEMA = schemaOf(
  `math maction annotation menclose merror mfrac mglyph mi mlabeledtr mmultiscripts mn mo mover mpadded mphantom
  mprescripts none mroot mrow ms mspace msqrt mstyle msub msubsup msup mtable mtd mtext mtr munder munderover semantics`,
  `xmlns display displaystyle mathvariant mathsize mathcolor mathbackground scriptlevel dir fence form largeop lspace
  rspace movablelimits separator stretchy symmetric maxsize minsize accent accentunder align columnalign rowalign
  columnspacing rowspacing columnlines rowlines frame framespacing equalrows equalcolumns linethickness numalign
  denomalign bevelled notation width height depth voffset lquote rquote columnspan rowSpan encoding open close
  separators actiontype selection mslinebreak linebreak indentalign data*`,
  ['script', 'style'],
)

/** Formulas as drawings. */
export const MATH_SVG_SCHEMA = schemaOf(
  'svg g path rect line polyline polygon circle ellipse text title desc',
  `xmlns width height viewBox role focusable ariaHidden ariaLabel stroke fill strokeWidth strokeLineCap strokeLineJoin
  strokeDashArray transform d x y x1 y1 x2 y2 points cx cy r rx ry fontSize fontFamily dataMmlNode dataC`,
  ['script', 'style', 'foreignObject'],
)
