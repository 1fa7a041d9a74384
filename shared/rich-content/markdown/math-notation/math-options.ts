/** A single dollar sign is a price. */
export const MATH_MARKDOWN_OPTIONS = { singleDollarTextMath: false } as const

/** Formulas come from anyone, so they load nothing, and none grows over the page or takes its time. */
export const MATH_TYPESET_OPTIONS = { strict: 'ignore', trust: false, maxSize: 10, maxExpand: 500 } as const
