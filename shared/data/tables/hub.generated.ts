// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor } from '../doors/declarations'

export const frame_menu: FunctionDoor<
  {
    p_org: string | null
    p_section_id: string | null
  },
  unknown
> = {
  schema: 'hub',
  name: 'frame_menu',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const frame_resolve: FunctionDoor<
  {
    p_org: string | null
    p_placement_id: string | null
    p_rest: string | null
  },
  unknown
> = {
  schema: 'hub',
  name: 'frame_resolve',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const frame_resolve_unlocked: FunctionDoor<
  {
    p_org: string | null
    p_placement_id: string | null
    p_rest: string | null
    p_unlock: string | null
  },
  unknown
> = {
  schema: 'hub',
  name: 'frame_resolve_unlocked',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const page_source_render_for_viewer: FunctionDoor<
  {
    p_slug: string | null
    p_path: string | null
    p_section_id?: string | null
    p_item_kind?: string | null
    p_item_id?: string | null
    p_unlock?: string | null
  },
  unknown
> = {
  schema: 'hub',
  name: 'page_source_render_for_viewer',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}
