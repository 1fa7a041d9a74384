export {
  type AttachOptions,
  attachStoredCss,
  STORED_CSS_ATTRIBUTE,
  STORED_CSS_ISLAND_GUARD,
  type StoredCssAttachment,
  type StoredCssEngine,
} from './attach'
export { contentKeyOf, STORED_CODE_OF_KIND, STORED_CODE_PART_MARKER, type StoredCode } from './content-key'
export { readOrEnsureStoredCss, type StoredCssRow, type StoredCssSource } from './read-or-ensure'
