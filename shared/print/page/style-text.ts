/** Style text for a `style` element, which it could otherwise end. The engine reads the same style. */
export const styleText = (css: string): string => css.replaceAll(/<\/(?=style)/gi, '<\\/')
