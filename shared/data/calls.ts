// What the desktop process uses of the data layer: function calls with a token of its own. Nothing here needs a page,
// and nothing here loads the doors of tables.
export { answered, type DoorAnswer } from './connection/answered'
export { createDb, type Db } from './connection/db'
export { DatabaseError, DoorRefusedError } from './connection/errors'
export { call } from './doors/call-door'
export { TEST_RUN_HEADER } from './rest/headers'
export { createTokenClient } from './rest/token-client'
export { portal_me as portalMe } from './tables/custom.generated'
export { record_system_error as recordSystemError } from './tables/ops.generated'
export { mbr_for_user as mbrForUser } from './tables/public.generated'
export { isLostWrite } from './wire/lost-write'
