export const TOKENS = {
  box: '--orvek-tap-box',
  gap: '--orvek-tap-gap',
  pill: '--orvek-tap-pill-size',
  smallPill: '--orvek-tap-pill-sm-size',
  wide: '--orvek-tap-wide-size',
  icon: '--orvek-tap-icon-size',
  touchMin: '--orvek-tap-touch-min',
  target: '--orvek-tap-target-size',
} as const

export const tokenOf = (element: Element, token: string): string =>
  getComputedStyle(element).getPropertyValue(token).trim()

/** Heights, in pixels. */
interface Canon {
  readonly box: number
  readonly pill: number
  readonly glyph: number
  readonly smallBox: number
  readonly smallPill: number
  readonly widePill: number
}

/** The layout size: unlike the drawn box it is the same under a transform, and unlike `offsetHeight` not rounded. */
export const sizeOf = (element: Element, side: 'height' | 'width' = 'height'): number =>
  Number.parseFloat(getComputedStyle(element)[side])

function measureCanon(): Canon {
  const stage = document.createElement('div')
  stage.ariaHidden = 'true'
  Object.assign(stage.style, { position: 'absolute', left: '-9999px', visibility: 'hidden', pointerEvents: 'none' })
  document.body.append(stage)

  const add = (parent: Element, className: string) =>
    parent.appendChild(Object.assign(document.createElement('div'), { className }))
  function probe(form?: string) {
    const classes = (base: string) => (form ? `${base} ${base}-${form}` : base)
    const box = add(stage, classes('orvek-tap-target'))
    const pill = add(box, classes('orvek-tap-pill'))
    const glyph = add(pill, 'orvek-tap-icon')
    return { box: sizeOf(box), pill: sizeOf(pill), glyph: sizeOf(glyph) }
  }
  const [standard, small, wide] = [probe(), probe('sm'), probe('inline')]
  stage.remove()
  return { ...standard, smallBox: small.box, smallPill: small.pill, widePill: wide.pill }
}

let measured: { key: string; canon: Canon } | undefined

/** The sizes of a tap button that nothing has touched, measured once for each set of tokens. */
export function canonicalGeometry(): Canon {
  const root = document.documentElement
  // The tokens are in rem, so the same ones give other sizes once the person's text size has changed.
  const key = [...Object.values(TOKENS), 'font-size'].map((token) => tokenOf(root, token)).join('|')
  if (measured?.key !== key) measured = { key, canon: measureCanon() }
  return measured.canon
}
