// What the switch loads.
import { classNameMisuse } from './class-name-misuse'
import { report } from './findings'
import { registerGuard } from './slots'

export { startPillInsetScan } from './pill-scan'
export { guardMount } from './watch'

// Loading this module puts both functions in the slot that `loadedGuard` reads.
registerGuard({ classNameMisuse, report })
