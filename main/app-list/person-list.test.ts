import { expect, test } from 'vitest'
import type { ListedApp } from './listed-apps'
import { PersonList } from './person-list'

const ROWS = [{ id: 'desk' } as ListedApp]

/** Each read of the list runs the next step, which may change the person. */
function listOf(...steps: readonly ((account: { person: string }) => readonly ListedApp[] | null)[]) {
  const account = { person: 'P' }
  const left = [...steps]
  const myApps = async () => left.shift()?.(account) ?? null
  return { account, list: new PersonList({ person: async () => account.person, myApps, listRead: 'listed' }) }
}

test('a list that came while the person changed counts as not read', async () => {
  const { list } = listOf((account) => {
    account.person = 'Q'
    return ROWS
  })
  expect({ read: await list.read(), listed: list.listed }).toEqual({
    read: { person: 'Q', list: null, failed: true },
    listed: [],
  })
})

test('the last list outlasts a failed read, but not its person', async () => {
  const { list, account } = listOf(() => ROWS)
  await list.read()
  await list.read()
  expect(list.listed).toEqual(ROWS)
  account.person = 'Q'
  await list.read()
  expect(list.listed).toEqual([])
})
