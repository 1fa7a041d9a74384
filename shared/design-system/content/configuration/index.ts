export { CONFIGURATION_CHOICE_SIZE } from './choice-size'
export {
  type ConfigurationColumn,
  ConfigurationTable,
  ConfigurationTableRow,
  ConfigurationValueList,
} from './configuration-table'
export { FieldHelp, type FieldHelpProps } from './field-help'
export { type CheckStatus, StatusToken } from './status-token'
export { isCollectedValue, valueSummary } from './value-summary'
