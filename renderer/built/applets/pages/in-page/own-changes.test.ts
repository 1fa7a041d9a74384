import { nap } from '@quendal/kit/nap'
import { expect, test } from 'vitest'
import { ownChanges } from './own-changes'

/** A page that counts in its rows, with a store that answers each change when the test says so. */
function openStock() {
  const changes = ownChanges()
  let stored = { _id: 'rice', _version: 1, count: 24 }
  const answers: (() => void)[] = []
  const read = () => {
    const row = { ...stored }
    changes.noteRow(row)
    return row
  }
  async function write(patch: object, version: unknown) {
    await new Promise<void>((answer) => answers.push(answer))
    if (version !== stored._version) throw new Error('stale')
    stored = { ...stored, ...patch, _version: stored._version + 1 }
    return { ...stored }
  }
  let own = 0
  const save = (row: ReturnType<typeof read>, patch: { count: number }) =>
    changes.save(row, patch, async () => {
      const saved = await write(patch, Math.max(row._version, own))
      own = saved._version
      return saved
    })
  return {
    read,
    save,
    count: () => stored.count,
    drawNumbers: changes.drawNumbers,
    /** What somebody else counts. */
    colleagueAdds: (more: number) => {
      stored = { ...stored, count: stored.count + more, _version: stored._version + 1 }
    },
    async answerAll() {
      for (let quiet = 0; quiet < 3; quiet++) {
        await nap(0)
        if (answers.length > 0) quiet = 0
        answers.shift()?.()
      }
    },
  }
}

type Row = ReturnType<ReturnType<typeof openStock>['read']>
type Page = ReturnType<typeof openStock> & { row: Row }

test.for<[string, (page: Page) => Promise<unknown>]>([
  [
    'reads its rows again',
    async (page) => {
      await page.save(page.row, { count: page.row.count + 1 })
      page.row = page.read()
    },
  ],
  [
    'counts in its row once that is saved',
    async ({ row, save }) => {
      await save(row, { count: row.count + 1 })
      row.count += 1
    },
  ],
  [
    'counts in its row first',
    ({ row, save }) => {
      row.count += 1
      return save(row, { count: row.count })
    },
  ],
])('"+" counts each press on a slow network, where the page %s', async ([, press]) => {
  const stock = openStock()
  const page = { ...stock, row: stock.read() }
  for (let presses = 0; presses < 3; presses++) {
    stock.drawNumbers()
    void press(page)
    await nap(0)
  }
  await stock.answerAll()
  stock.drawNumbers()
  void press(page)
  await stock.answerAll()
  expect([stock.count(), page.row.count]).toEqual([28, 28])
})

test('what somebody else has counted meanwhile is not written over, and the page counts on from what is stored', async () => {
  const stock = openStock()
  const row = stock.read()
  const saving = [stock.save(row, { count: 25 })]
  await nap(0)
  stock.drawNumbers()
  saving.push(stock.save(row, { count: row.count + 1 }))
  stock.colleagueAdds(10)
  const settled = Promise.allSettled(saving)
  await stock.answerAll()
  expect((await settled).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  stock.drawNumbers()
  expect([stock.count(), row.count, stock.read().count]).toEqual([34, 24, 34])
})

test('a row is named by what no other one says', () => {
  const { noteRow, namesRow } = ownChanges()
  for (const [_id, name] of ['Vaise', 'Croix-Rousse'].entries()) {
    noteRow({ _id: `${_id}`, _version: 1, name, state: 'Note', by: '' })
  }
  expect(['Croix-Rousse, 3 boxes', 'Note', 'Vaises', ''].map(namesRow)).toEqual([true, false, false, false])
})
