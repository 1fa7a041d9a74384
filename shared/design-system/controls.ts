// The public face of the control family, for organizations' page code. Our own code imports the one module it needs.
export { ADMIN_DOOR_ATTR } from './admin-door'
export {
  Button,
  CONTROLS_COLLAPSE_BELOW_REM,
  CONTROLS_CONTAINER_CLASS,
  CONTROLS_CONTAINER_NAME,
  ControlRow,
  ControlScope,
  SplitButton,
  useRovingItem,
} from './control-button'
export { Field, SearchField } from './fields'
export {
  ACTION_DONE_MS,
  ACTION_FAILED_MS,
  ACTION_LOCK_MAX_MS,
  ACTION_MIN_BUSY_MS,
  ActionPhaseGlyph,
  countDeclined,
  questionClosed,
  questionOpened,
  useActionClick,
} from './press'
export { Tile } from './tile'
