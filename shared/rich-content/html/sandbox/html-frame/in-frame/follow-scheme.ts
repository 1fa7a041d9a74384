interface SchemeNames {
  /** On the root: the scheme in which the page is drawn. */
  readonly attribute: string
  /** The attribute of the style element that follows the scheme. */
  readonly marker: string
  readonly message: string
}

/** Draws the framed page light or dark as the page around it is, unless the framed page decides for itself. */
export function followScheme(first: string, { attribute, marker, message }: SchemeNames): void {
  const root = document.documentElement
  if (root.hasAttribute(attribute)) return
  let around = first
  root.setAttribute(attribute, around)

  /** What the background asks for; nothing where it shows the page around the frame. */
  function schemeOfBackground(element: Element | null): string | undefined {
    if (!element) return undefined
    const color = /^rgba?\(([^)]*)\)$/.exec(getComputedStyle(element).backgroundColor)?.[1]
    const [red = '', green = '', blue = '', alpha = '1'] = color?.split(/[\s,/]+/) ?? []
    const opacity = Number.parseFloat(alpha) / (alpha.endsWith('%') ? 100 : 1)
    if (color === undefined || !(opacity >= 0.5)) return undefined
    return (0.2126 * Number(red) + 0.7152 * Number(green) + 0.0722 * Number(blue)) / 255 > 0.5 ? 'light' : 'dark'
  }
  function decide(): void {
    if (document.querySelector('meta[name="color-scheme" i]')) {
      root.removeAttribute(attribute)
      const style = document.querySelector(`style[${marker}]`)
      if (style) style.textContent = ''
      return
    }
    root.setAttribute(attribute, schemeOfBackground(document.body) ?? schemeOfBackground(root) ?? around)
  }

  document.addEventListener('DOMContentLoaded', decide)
  addEventListener('load', decide)
  addEventListener('message', ({ source, data }) => {
    if (source !== parent || data?.type !== message || (data.scheme !== 'light' && data.scheme !== 'dark')) return
    around = data.scheme
    decide()
  })
}
