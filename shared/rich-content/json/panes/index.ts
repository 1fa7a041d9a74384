// The views of a JSON value other than its code. The viewer loads them when one is first picked.
export { JsonViewPanes } from './json-view-panes'
