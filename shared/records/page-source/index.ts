export { recordsDataSourceFor } from './data-source'
export { SESSION_WAIT_MS } from './session'
