/** The stream on which a surface tells that the value of this name has changed. */
export const valueStreamOf = (name: string) => `value:${name}`
