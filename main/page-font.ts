/** For pages that are one text and have no stylesheet: the fonts of all our pages, in the same order. */
export const PAGE_FONT = "system-ui,Inter,Cantarell,'Noto Sans',sans-serif"
