// Keeps an edit from silently replacing what was changed elsewhere since it began.
export {
  decideSave,
  type FieldDecision,
  isSameValue,
  noticeIdOf,
  offerAgain,
  type SaveCheck,
  saveFromStart,
  shownValue,
} from './save-check'
export { useFieldStart } from './use-field-start'
