// An applet's way to tables of its organization, and to the totals that it shows to visitors.
export { createDataPort, type DataPortOptions } from './create-data-port'
export { askPublicTotals, type PublicDoor } from './public-totals'
