import { expect, test } from 'vitest'
import { trustFor } from './trust'

const HERE = 'northwind'
const OTHER = 'harbor'
const ADA = { guest: false, organizationIds: [HERE, OTHER] }
const GUEST = { guest: true, organizationIds: [] }
const UNREAD = { ...GUEST, unsure: true } as const

test.for([
  // What comes first before it uses tables and the platform's records, saves, acts, spends, runs its code here, and offers changes.
  ['an app of their organization', ADA, HERE, HERE, 'nothing nothing nothing use use nothing nothing'],
  ['the same, with data of another one of theirs', ADA, HERE, OTHER, 'yes yes nothing press use nothing nothing'],
  ['the same, with data of somebody else', ADA, HERE, 'elsewhere', 'yes yes nothing press use nothing nothing'],
  ["a stranger's app", ADA, 'elsewhere', 'elsewhere', 'nothing never use press press never never'],
  ["a stranger's app, with data of theirs", ADA, 'elsewhere', HERE, 'never never use press press never never'],
  ["a stranger's app, with data of others", ADA, 'elsewhere', 'others', 'never never use press press never never'],
  ['any app, for a guest', GUEST, HERE, HERE, 'nothing nothing nothing use use never never'],
  ['any app, while nobody knows who looks', UNREAD, HERE, HERE, 'nothing never use press press never never'],
  ['the same, with data from elsewhere', UNREAD, HERE, OTHER, 'never never use press press never never'],
] as const)('%s', ([, viewer, organizationId, home, expected]) => {
  const { tables, records, save, act, spend, code, offers } = trustFor(viewer, { organizationId }, home)
  expect([tables, records, save, act, spend, code, offers].join(' ')).toBe(expected)
})
