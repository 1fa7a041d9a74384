/** Where the title layer puts its acquire operation once it has loaded, so that later providers load nothing. */
export const TITLE_TOOLTIPS_LAYER_KEY = Symbol.for('@quendal/design-system/title-tooltips-layer')

export const readTitleTooltipsAcquirer = (): ((document?: Document) => () => void) | undefined =>
  Reflect.get(globalThis, TITLE_TOOLTIPS_LAYER_KEY)

export const collapseWhitespace = (text: string): string => text.replace(/\s+/g, ' ').trim()
