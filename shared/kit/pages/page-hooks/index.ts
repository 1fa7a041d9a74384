// Hooks by which a component follows its place in the page.
export { isDocumentStreaming, whenDocumentSettled } from './document-settled'
export { useElementSize } from './use-element-size'
export { useHydrationSettledValue } from './use-hydration-settled-value'
export { useInView } from './use-in-view'
export { watchIntersection } from './watch-intersection'
