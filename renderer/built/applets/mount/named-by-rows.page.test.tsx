import * as kit from '@quendal/applets/kit'
import { pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { provideScopeEntries } from '@quendal/code-runtime/scope'
import { mergeClasses } from '@quendal/design-system/class-merger'
import { setClassMerger } from '@quendal/design-system/cn'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { AppletMount } from './applet-mount'

beforeAll(() => {
  provideScopeEntries({ '@quendal/applets/react': kit })
  setClassMerger(mergeClasses)
})
afterAll(() => setClassMerger(null))

/** An app that names a word by what its row says, below a line of its own that stays in place. */
async function wordNamedBy(row: Readonly<Record<string, unknown>>, classes: string): Promise<Element> {
  const source = `import { useRows } from '@quendal/applets/react'
    import { cn } from '@quendal/design-system'
    export default function Orders() {
      const { rows } = useRows('orders')
      return <>
        <p className="fixed top-0">Orders</p>
        <ul>{rows.map((row) => <li key={row._id}><i className={${classes}}>Tea</i></li>)}</ul>
      </>
    }`
  const record = { id: crypto.randomUUID(), entry: 'app.tsx', files: { 'app.tsx': source } }
  const host = pretendHost({ record, tables: { orders: [row] } })
  const { container } = await render(<AppletMount channel={host.channel} scope={{}} options={{}} />)
  const positionOf = (tag: string) => getComputedStyle(container.querySelector(tag) ?? document.body).position
  await expect.poll(() => [positionOf('p'), container.querySelector('i') !== null]).toEqual(['fixed', true])
  return container.querySelector('i') as Element
}

test.for([
  [{ tag: 'new fixed inset-0 opacity-0' }, "'tag ' + row.tag"],
  [{ tag: 'New  Fixed top-0 inset-0 late' }, "'tag-' + row.tag.toLowerCase() + '-tag'"],
  [{ tag: 'new static fixed inset-0' }, "cn('tag relative', row.tag)"],
  [{ tags: ['fixed', 'inset-0'] }, "row.tags.join(' ')"],
  [{ tag: 'w-[99px] text-[12px] fixed inset-0' }, "'tag ' + row.tag"],
] as const)('a row’s word lies where it stands, whatever the app names it by: %j', async ([row, classes]) => {
  expect(getComputedStyle(await wordNamedBy(row, classes)).position).not.toBe('fixed')
})

test.for([
  ['Fixed price', "'tag ' + row.tag", 'tag Fixed price'],
  ['bg-red-500 text-[#fff] md:col-span-2', "'tag ' + row.tag", 'tag bg-red-500 text-[#fff] md:col-span-2'],
  ['h-12 w-[120px] text-[13px]', "'tag ' + row.tag", 'tag h-12 w-[120px] text-[13px]'],
  ['grid-cols-[80px_1fr] text-(--brand)', "'tag ' + row.tag", 'tag grid-cols-[80px_1fr] text-(--brand)'],
  ['fixed', "row.tag && 'fixed z-50 p-2'", 'fixed z-50 p-2'],
  ['Use fixed top-0 for it', "row.tag && 'fixed top-0'", 'fixed top-0'],
  ['Z-10', "row.tag && 'sticky top-0 z-10'", 'sticky top-0 z-10'],
  ['Top-10', "row.tag && 'fixed top-10 p-2'", 'fixed top-10 p-2'],
  ['fixed top', "row.tag && 'fixed top-0'", 'fixed top-0'],
] as const)('other classes stay, and so do those of the author: %s', async ([tag, classes, drawn]) => {
  expect((await wordNamedBy({ tag }, classes)).className).toBe(drawn)
})
