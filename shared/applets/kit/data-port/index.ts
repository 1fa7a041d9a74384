// An applet's way to tables of its organization, and to the totals that it shows to visitors.
export { type AppletColumn, createDataPort, type DataPortOptions } from './create-data-port'
export { askPublicTotals, type PublicDoor } from './public-totals'
export type { LabelledLink } from './rows'
export type { TableAlias } from './table-alias'
