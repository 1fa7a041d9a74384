// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor } from '../doors/declarations'

export const record_system_error: FunctionDoor<
  {
    p_error: unknown
  },
  string | null
> = {
  schema: 'ops',
  name: 'record_system_error',
  roles: ['authenticated', 'service_role'],
  registered: true,
}
