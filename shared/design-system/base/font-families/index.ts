export { googleFontFamilies, googleFontsHref, parseFontFamily, SYSTEM_FONT_FAMILY } from './families'
export { useGoogleFonts } from './use-google-fonts'
