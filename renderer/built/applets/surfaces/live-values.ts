import type { LiveValuesSource } from '../host/ports'

/** What the page shows right now. Nothing publishes it yet. */
export const pageLiveValues: LiveValuesSource = { readFor: () => null }
