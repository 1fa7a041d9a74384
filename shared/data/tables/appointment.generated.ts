// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor } from '../doors/declarations'

export const zone_state: FunctionDoor<
  {
    p_organization_id: string | null
  },
  unknown
> = {
  schema: 'appointment',
  name: 'zone_state',
  roles: ['authenticated', 'service_role'],
  registered: true,
}
