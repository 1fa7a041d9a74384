export { type AccountAddresses, pageClientModuleBody, storedPageHookValues } from './browser-code'
export type { DrawnProps, NodeSource, StoredPageNode } from './draw-nodes'
export {
  isLinkTag,
  REFUSED_ELEMENT_TAGS,
  SAFE_ELEMENT_PROP_NAMES,
  safeStoredElementProps,
} from './element-props'
export { formatPageValue } from './format-value'
export { readStoredHtmlPage, type StoredHtmlPage } from './html-page'
export {
  COMMON_IMPORT_PROPS,
  type ImportPropKind,
  type ImportProps,
  STORED_PAGE_IMPORT_PROPS,
  type StoredPageImport,
} from './import-props'
export { type InterpretOptions, interpretStoredPage } from './interpreter/interpret'
export { PartsLimitError } from './interpreter/work'
export type {
  NamedExpression,
  PageClientCode,
  PageComponent,
  PageExpression,
  PageParameter,
  PageTree,
  PageTreeNode,
  SourcePlace,
} from './page-tree'
export { viewerForPages } from './page-viewer'
export {
  ACCOUNT_KEY,
  ACCOUNT_PARTS,
  PART_NOT_AVAILABLE,
  SIGN_OUT_ACTION,
  STORED_PAGE_HOOKS,
  STORED_PAGE_PRIMITIVES,
  type StoredPagePrimitive,
} from './primitives'
export { RESERVED_SITE_NAMES } from './reserved-names'
export { isSafeAddress, mapImageSet, storedImageAddressOk, storedImageSetOk } from './safe-address'
