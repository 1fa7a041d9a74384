// What the desktop process uses of the data layer: function calls over a token that it holds.
// Nothing here needs a page, and no table door is reached from here.
export { answered, type DoorAnswer } from './connection/answered'
export { createDb, type Db } from './connection/db'
export { DatabaseError, DoorRefusedError } from './connection/errors'
export { call } from './doors/call-door'
export { TEST_RUN_HEADER } from './rest/headers'
export { createTokenClient } from './rest/token-client'
export { record_system_error as recordSystemError } from './tables/ops.generated'
