/*
 * Sets out what hast-util-sanitize keeps of a site's markup, as lists of element names, attributes
 * and address schemes. An element that is not listed gives way to its children, while one under
 * strip goes with its content. An attribute stays when it stands under its element or under '*',
 * and href, src, poster and cite also need a listed scheme or a relative address. Ids and the
 * attributes that refer to them get the same prefix, so that a reference still finds its target:
 * id menu and ariaControls menu both become site-menu.
 */
import type { Schema } from 'hast-util-sanitize'

/**
 * Splitting at any run of white space lets a list wrap over several lines. Without the trim, a
 * leading space would put an empty name first; a blank text still gives one empty name.
 */
const words = (text: string): string[] => text.trim().split(/\s+/)

/** Attributes that hold an id or name of the site. */
const NAMES = words(`id name htmlFor ariaActiveDescendant ariaControls ariaDescribedBy ariaDetails ariaErrorMessage
  ariaFlowTo ariaLabelledBy ariaOwns headers`)

/**
 * Allowed on every kept element, through '*'. Whatever here points to an id, such as ariaOwns,
 * must stand in NAMES too, or it would keep the bare id while its target gets the prefix.
 */
const ARIA = words(`ariaActiveDescendant ariaAtomic ariaAutoComplete ariaBusy ariaChecked ariaColCount ariaColIndex
  ariaColSpan ariaControls ariaCurrent ariaDescribedBy ariaDetails ariaDisabled ariaErrorMessage ariaExpanded ariaFlowTo
  ariaHasPopup ariaHidden ariaInvalid ariaKeyShortcuts ariaLabel ariaLabelledBy ariaLevel ariaLive ariaModal
  ariaMultiLine ariaMultiSelectable ariaOrientation ariaOwns ariaPlaceholder ariaPosInSet ariaPressed ariaReadOnly
  ariaRelevant ariaRequired ariaRoleDescription ariaRowCount ariaRowIndex ariaRowSpan ariaSelected ariaSetSize ariaSort
  ariaValueMax ariaValueMin ariaValueNow ariaValueText`)

/**
 * Also spread into '*', so width or fill may stand on any kept element. The spelling is that of
 * the tree: stroke-linecap is strokeLineCap there, and a name spelled as in markup would let
 * nothing through.
 */
const DRAWING = words(`viewBox xmlns preserveAspectRatio d x y x1 y1 x2 y2 cx cy r rx ry points width height fill
  fillOpacity fillRule clipRule stroke strokeWidth strokeLineCap strokeLineJoin strokeDashArray strokeDashOffset
  strokeOpacity strokeMiterLimit opacity transform gradientUnits gradientTransform offset stopColor stopOpacity
  clipPathUnits maskUnits maskContentUnits patternUnits patternContentUnits patternTransform fx fy dx dy textAnchor
  dominantBaseline fontSize fontFamily fontWeight letterSpacing focusable vectorEffect mask clipPath`)

/** Stands before each id, name, animation and font of a site, so that they never meet those of the page around. */
export const SITE_PREFIX = 'site-'

/** What a company's site may bring along. Attributes are named as in the tree. */
export const SITE_SCHEMA: Schema = {
  tagNames: words(`div span p br hr a section article aside header footer nav main h1 h2 h3 h4 h5 h6 hgroup address
    blockquote pre code kbd samp var em strong b i u s small sub sup mark abbr cite q dfn time del ins ul ol li dl dt dd
    menu figure figcaption details summary dialog label legend fieldset progress meter output table thead tbody tfoot tr
    th td caption colgroup col button input img picture source video audio track style svg g defs path rect circle
    ellipse line polyline polygon text tspan linearGradient radialGradient stop clipPath mask pattern symbol title desc`),
  strip: words('script noscript template iframe object embed textarea select head'),
  attributes: {
    '*': [...words('className id style title lang dir role tabIndex hidden slot data*'), ...ARIA, ...DRAWING],
    a: words('href target rel download hrefLang'),
    img: words('src srcSet sizes alt width height loading decoding'),
    source: words('src srcSet sizes type media width height'),
    video: words('src poster controls autoPlay loop muted playsInline preload width height'),
    audio: words('src controls loop muted preload'),
    track: words('src kind srcLang label default'),
    button: words('type disabled name value'),
    input: words('type disabled checked placeholder readOnly required name value min max step'),
    label: ['htmlFor'],
    details: ['open'],
    dialog: ['open'],
    progress: words('value max'),
    meter: words('value min max low high optimum'),
    th: words('colSpan rowSpan scope headers abbr'),
    td: words('colSpan rowSpan headers'),
    col: ['span'],
    colgroup: ['span'],
    ol: words('start reversed type'),
    li: ['value'],
    time: ['dateTime'],
    del: words('dateTime cite'),
    ins: words('dateTime cite'),
    blockquote: ['cite'],
    q: ['cite'],
  },
  required: {},
  protocols: {
    href: ['http', 'https', 'mailto', 'tel'],
    src: ['http', 'https', 'data'],
    poster: ['http', 'https'],
    cite: ['http', 'https'],
  },
  clobber: NAMES,
  clobberPrefix: SITE_PREFIX,
}
