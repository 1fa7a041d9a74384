export { CODE_LOAD_FAILURE_LINE, RELOAD_PAGE_LABEL, ReloadPageButton } from './reload-page-button'
export { useReloadKey } from './use-reload-key'
