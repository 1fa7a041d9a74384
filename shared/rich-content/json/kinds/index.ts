export { JsonKindPane } from './kind-pane'
