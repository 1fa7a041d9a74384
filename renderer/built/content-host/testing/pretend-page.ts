import { type Script, scriptedDb } from '@quendal/data/testing/scripted-db'
import type { ContentPage } from '../page'

const PRETEND_PERSON = '0b9e7c0a-7f2f-4a55-8c11-52f4f2b7a001'

/** A page whose database answers as the script says, and whose agents can't be reached. */
export const pretendPage = (script?: Script): ContentPage => ({
  appName: 'Order Desk',
  client: scriptedDb(script).client,
  transport: { fetch: async () => Promise.reject(new Error('There are no agents here.')) },
  userId: PRETEND_PERSON,
  organizationId: () => '0b9e7c0a-7f2f-4a55-8c11-52f4f2b7a002',
})
