// Runs the tool calls that agents hand to the page. It is loaded with the first of them.
export { createDelegatedCallRouter, type DelegatedCallRouter, type DelegatedCallRouterOptions } from './router'
export type { RouteContext } from './shared-route'
export { DELEGATED_CALL_TIMING, type DelegatedCallTiming } from './timing'
