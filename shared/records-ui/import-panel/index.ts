// Brings rows into a table that exists.

export { AnswerRegion } from './answer-region'
export { flaggedRows } from './arrange-rows'
export { ImportPanel, StopButton } from './import-panel'
export { ImportOutcomes, NoAnswerYet, RowsSent } from './import-results'
export { type ColumnVerdict, judgeImportValue, type RuleRefusal, ruleRefusals } from './judge-column'
export { ImportNotKept } from './not-kept'
export { PickOne, type PickOneProps, type PickOption } from './pick-one'
export type { ImportSource } from './plan'
export type { ImportPanelProps } from './use-import-panel'
export { useImportStop } from './use-import-stop'
export { refusedRowsText } from './words'
