export { askBuiltInTableTotals, builtInTotalsMatch } from './built-in-table'
export { askOwnTableTotals, askPastTotals, type TotalsClient } from './own-table'
export { rankByMeasure, type TotalsAnswer, type TotalsMeasure, type TotalsQuestion } from './question'
export { useDataPortTotals } from './use-data-port-totals'
