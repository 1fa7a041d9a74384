// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor } from '../doors/declarations'

export const mbr_for_user: FunctionDoor<
  {
    p_container_type: string | null
  },
  {
    id: string | null
    container_id: string | null
    status: string | null
    role: string | null
    created_at: string | null
  }[]
> = {
  schema: 'public',
  name: 'mbr_for_user',
  roles: ['authenticated', 'service_role'],
  registered: true,
  returnsSet: true,
}

export const ues_set: FunctionDoor<
  Record<string, unknown>,
  unknown
> = {
  schema: 'public',
  name: 'ues_set',
  roles: ['authenticated', 'service_role'],
  registered: true,
}
