const PERCENT_SIGN = /(?<=[\p{L}\p{N})\]])%|(?<=\d[ \u00A0])%(?! *\p{L}{2})/gu

/** In TeX a percent sign begins a comment. Whoever writes `25% + 3` means the sign, and would lose all that follows. */
export const withPercentSigns = (tex: string): string => tex.replace(PERCENT_SIGN, '\\%')
