/** The first line that isn't blank, without the space around it. */
export const firstLine = (text: string): string => /\S.*/.exec(text)?.[0].trimEnd() ?? ''
