// The fonts lie beside the built page, as they lie in their packages, so no other site learns who writes what.

/** Where the page's own copies of font packages lie. `tools/build/document-fonts.ts` puts them there. */
export const FONTS_FOLDER = 'parts/fonts'

export const NOTO_EMOJI_FILE = 'noto-emoji/files/noto-emoji-emoji-400-normal.woff'
export const NOTO_SYMBOLS_FILE = 'noto-sans-math/files/noto-sans-math-latin-400-normal.woff'
export const DEJAVU_MONO_FILE = 'dejavu-mono/files/dejavu-mono-latin-400-normal.woff'
export const NOTO_ARABIC_FILE = 'noto-sans-arabic/files/noto-sans-arabic-arabic-400-normal.woff'
export const NOTO_HEBREW_FILE = 'noto-sans-hebrew/files/noto-sans-hebrew-hebrew-400-normal.woff'
export const NOTO_THAI_FILE = 'noto-sans-thai/files/noto-sans-thai-thai-400-normal.woff'

/** Packages whose font is cut into many files. Their style sheet says which characters each holds. */
export const NOTO_JAPANESE = 'noto-sans-jp'
export const NOTO_KOREAN = 'noto-sans-kr'
export const NOTO_CHINESE = 'noto-sans-sc'
