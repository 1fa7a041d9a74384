import type { OrvekTransport } from '@quendal/backend/transport'
import type { ActionRunner } from '../host/ports'

export const createServerActionsClient = (_transport: OrvekTransport): ActionRunner => ({
  run: async ({ name }) => ({
    status: 'refused',
    code: 'not_supported',
    message: `"${name}" cannot be run from an Applet yet.`,
    receipts: [],
  }),
})
