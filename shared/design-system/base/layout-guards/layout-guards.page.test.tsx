import { heardConsole } from '@quendal/kit/testing/console'
import type { ReactNode } from 'react'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { enablePillGuard, enableTableActionTextGuard, findPillViolation, findTableActionText } from '.'

/** Of fixed sizes, so that no font has a say. */
const pill = (style: object, content: ReactNode = 'Paid') => (
  <span id="pill" className="rounded-full" style={{ display: 'inline-block', whiteSpace: 'nowrap', ...style }}>
    {content}
  </span>
)
const row = (style: object, content: ReactNode) => (
  <div style={{ width: 400, ...style }}>
    <div style={{ display: 'flex' }}>{content}</div>
  </div>
)
const bar = <span data-orvek-pill-ink="" style={{ display: 'inline-block', width: 300, height: 4 }} />

test.for([
  ['a sound one', pill({}), undefined],
  ['330 px', pill({ width: 330 }), /^pill is 330px wide \(budget 320px\) holding "Paid"/],
  ['320.4 px, full', pill({ width: 320.4 }, ['Paid', bar]), undefined],
  [
    'past its row',
    <div key="" style={{ width: 50 }}>
      {pill({ width: 80 })}
    </div>,
    /overflows its container by 30px/,
  ],
  [
    'in a row that scrolls sideways',
    row({ width: 100, overflowX: 'auto' }, [<b key="1" style={{ flex: '0 0 80px' }} />, pill({ flexShrink: 0 })]),
    undefined,
  ],
  ['on two lines', pill({}, ['Paid', <br key="" />, 'today']), /^pill wraps to 2 lines/],
  ['a round counter', pill({ width: 24, height: 24 }, '7'), undefined],
  ['stretched', pill({ width: 200 }), /^pill is stretched: \d+px of empty capsule beside "Paid"/],
  [
    'with a black dot at its end',
    pill({ width: 200 }, ['Paid', <i key="" style={{ float: 'right', width: 4, height: 4, background: '#000' }} />]),
    undefined,
  ],
  ['a progress bar', pill({ width: 330, overflow: 'hidden' }, <i style={{ width: '50%' }}>x</i>), undefined],
  [
    'switched off',
    <span key="" id="pill" data-orvek-pill="off" style={{ display: 'block', width: 900 }}>
      Paid
    </span>,
    undefined,
  ],
] as const)('%s', async ([, content, reason]) => {
  await render(<div style={{ fontSize: 12, lineHeight: '16px' }}>{content}</div>)
  const found = findPillViolation(document.getElementById('pill') as HTMLElement)
  if (reason) expect(found).toMatch(reason)
  else expect(found).toBeUndefined()
})

const strip = (content: ReactNode) => <div data-orvek-table-row-actions="">{content}</div>
const strips = (one: ReactNode, other: ReactNode) => (
  <>
    {strip(one)}
    {strip(other)}
  </>
)

test.for([
  [
    'words',
    <button key="" type="button">
      Edit it
    </button>,
    'Edit it',
  ],
  [
    'a glyph with its words',
    <span key="" className="sr-only">
      Edit
    </span>,
    undefined,
  ],
  [
    'a count on its corner',
    <span key="" style={{ position: 'absolute' }}>
      3
    </span>,
    undefined,
  ],
  ['a long text', 'word '.repeat(20), `${'word '.repeat(12).slice(0, 57)}…`],
] as const)("a row's actions with %s", async ([, content, text]) => {
  const { container } = await render(strip(content))
  expect(findTableActionText(container.firstElementChild as HTMLElement)).toBe(text)
})

test('what breaks a rule is outlined and told once, until it is mended or the guard stops', async () => {
  const lines = heardConsole()
  const stop = enableTableActionTextGuard()
  expect(enableTableActionTextGuard()).toBe(stop)
  const { container, rerender } = await render(strips('Edit', 'Edit'))
  const outlines = () => [...container.children].map((element) => (element as HTMLElement).style.outline !== '')
  await expect.poll(outlines).toEqual([true, true])
  expect(lines.error).toEqual([expect.stringMatching(/shows text "Edit"/)])
  await rerender(strips(null, 'Edit'))
  await expect.poll(outlines).toEqual([false, true])
  stop()
  expect(outlines()).toEqual([false, false])
  const stopPills = enablePillGuard()
  expect(stopPills).not.toBe(stop)
  stopPills()
})
