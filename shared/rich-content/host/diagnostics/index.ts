export { type KindComponentIncident, reportKindComponentIncident } from './incidents'
export { captureRichContentError, type RichContentDiagnostic } from './report'
