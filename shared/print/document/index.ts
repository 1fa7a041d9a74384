// All names of the document engine. No writer is loaded before a file of its format is asked for. The application itself
// imports the one module that it needs.

export { extractMath, mathKey } from '../math/formulas'
export { parseMathML } from '../math/mathml-tree'
export { parseCitationGroup, scanCitationKeys } from './citations/citation-group'
export { defaultCslFetcher } from './citations/csl-sources'
export { loadCitationKit } from './citations/load-citation-kit'
export { DOCUMENT_FORMATS, type DocumentFormat } from './export/document-formats'
export {
  type DocumentExport,
  downloadDocumentExport,
  type ExportDocumentOptions,
  exportDocument,
} from './export/export-document'
export { defaultImageLoader } from './export/images/load-image'
export { type ResolvedImage, resolveDocumentImages } from './export/images/resolve-images'
export type { FontLoaders } from './fonts/font-loaders'
export { CSL_STYLE_ALIASES, cslStyleId } from './settings/citation-names'
export type { DocumentNotice } from './settings/document-notice'
export type { DocumentSettings } from './settings/document-settings'
export { splitFrontmatter } from './settings/front-matter'
export { DEFAULT_FOOTER, fillTemplate } from './settings/header-footer'
export { PAGE_SIZES } from './settings/page-sizes'
export { normalizeReference } from './settings/references'
export { resolveSettings } from './settings/resolve-settings'
export { parseLength } from './settings/setting-values'
export type { DocumentTree } from './tree/document-tree'
export { parseDocument } from './tree/parse-document'
export { plainText } from './tree/plain-text'
export { prepareDocument, typesetDocumentMath } from './tree/prepare-document'
export { renderBlocksHtml } from './web-page/blocks-html'
export { documentCss } from './web-page/document-css'
export { documentToHtml } from './web-page/document-html'
