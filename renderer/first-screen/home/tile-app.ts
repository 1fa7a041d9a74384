import type { HomeApp } from '@quendal/bridges/contract'

/** What a tile needs of a listed app. A starter has only the first four. */
export type TileApp = Pick<HomeApp, 'id' | 'name' | 'company' | 'icon'> & Partial<HomeApp>
