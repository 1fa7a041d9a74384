// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor } from '../doors/declarations'

export const frame_menu: FunctionDoor<
  Record<string, unknown>,
  unknown
> = {
  schema: 'hub',
  name: 'frame_menu',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const frame_resolve: FunctionDoor<
  Record<string, unknown>,
  unknown
> = {
  schema: 'hub',
  name: 'frame_resolve',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const frame_resolve_unlocked: FunctionDoor<
  Record<string, unknown>,
  unknown
> = {
  schema: 'hub',
  name: 'frame_resolve_unlocked',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const page_source_render_for_viewer: FunctionDoor<
  Record<string, unknown>,
  unknown
> = {
  schema: 'hub',
  name: 'page_source_render_for_viewer',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}
