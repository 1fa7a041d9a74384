// What a person may do on a table, and in one sentence why not.
export {
  accessSentence,
  addRowLevel,
  LEVEL_NEEDED,
  LEVEL_WORDS,
  levelFromAnswer,
  type Rights,
  type RightsAction,
  rightsFromLevel,
  type TableRights,
  tableRights,
  UNKNOWN_RIGHTS,
  UNKNOWN_TABLE_RIGHTS,
  withAdmin,
} from './rights'
export { useTableRights } from './use-table-rights'
