import { button, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type DecisionAnswer, DecisionControl, type DecisionControlProps, type WayOut } from '.'

const WAYS: WayOut[] = [
  { value: 'duplicate', label: 'A duplicate', group: 'The record' },
  { value: 'moved', label: 'Moved away', meta: '2 of them' },
  {
    value: 'why',
    label: 'Not now',
    items: [
      { value: 'ill', label: 'Is ill' },
      { value: 'busy', label: 'Is busy' },
    ],
  },
]
const KINDS: WayOut[] = [
  { value: 'same', label: 'The same' },
  { value: 'part', label: 'A part of it' },
]

function Question(props: Partial<DecisionControlProps>) {
  const [value, setValue] = useState<DecisionAnswer>(props.value ?? null)
  const [way, setWay] = useState<string | null>(null)
  const [skipped, setSkipped] = useState(false)
  function otherwise(next: string | null) {
    setValue('other')
    setWay(next)
    setSkipped(next === null)
  }
  return (
    <DecisionControl
      wayOut={WAYS}
      wayOutValue={way}
      skipped={skipped}
      clearable
      {...props}
      value={value}
      onChange={setValue}
      onWayOut={otherwise}
      onSkip={() => otherwise(null)}
      onClear={() => setValue(null)}
    />
  )
}

const row = (name: string | RegExp) => named('menuitem', name)
const group = () => page.getByRole('group', { name: 'Answer' })

test('a card around the question hears nothing of its menus', async () => {
  const heard = vi.fn()
  await render(
    // biome-ignore lint/a11y: it stands for a card that can be pressed, and has keys of its own.
    <div onClick={heard} onKeyDown={heard}>
      <Question />
    </div>,
  )
  await click(button('Other'))
  heard.mockClear()
  await userEvent.keyboard('{ArrowDown}m')
  await expect.element(row(/Moved away/)).toHaveFocus()
  await click(row(/Moved away/))
  expect(heard).not.toHaveBeenCalled()
})

test('by keyboard: a searched way out answers, and "Other" takes it back', async () => {
  await render(<Question searchAt={4} />)
  await userEvent.keyboard('{Tab}{Tab}')
  await pressTo('{Tab}', button('Other'))
  await expect.element(group()).toHaveAttribute('data-decision', 'open')
  await pressTo('{Enter}', named('searchbox', 'Find an answer'))
  await expect.element(group()).toHaveAttribute('data-decision', 'other')
  await userEvent.keyboard('not now')
  await expect.element(page.getByText('Not now')).toBeVisible()
  await pressTo('{ArrowDown}', row('Is ill'))
  await pressTo('{ArrowUp}', named('searchbox', 'Find an answer'))
  await pressTo('{ArrowUp}', row('Skip for now'))
  await pressTo('{ArrowUp}', row('Is busy'))
  await pressTo('{Enter}', button('Other'))
  await expect.element(button('Other: Is busy')).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.element(group()).toHaveAttribute('data-decision', 'open')
  expect(page.getByRole('dialog').query()).toBeNull()
})

test('fewer ways out have no search; skipping is told in the picker, and clearing keeps the keyboard', async () => {
  await render(<Question searchAt={5} />)
  await click(button('Other'))
  expect(page.getByRole('searchbox').query()).toBeNull()
  await click(row('Skip for now'))
  await expect.element(button('Other: Skipped for now')).toBeVisible()
  ;(button('Clear').element() as HTMLElement).focus()
  await pressTo('{Enter}', button('Yes'))
})

test('a yes wants its kind, and shows that another one was suggested', async () => {
  const onYesKind = vi.fn()
  const kinds = { yesKinds: KINDS, suggested: 'yes', suggestedKind: 'part', onYesKind } as const
  const { container, rerender } = await render(<Question {...kinds} />)
  expect(container.querySelector('[data-decision-slot=yes]')).toHaveAttribute('data-suggested-kind', 'part')
  await click(button('Yes'))
  await click(button('Yes: Choose…'))
  await click(row('The same'))
  expect(onYesKind).toHaveBeenCalledWith('same')
  await rerender(<Question {...kinds} yesKind="same" />)
  await expect.element(button('Yes: The same')).toHaveAttribute('data-suggested-kind', 'part')
  await expect.element(button('Yes: The same')).toHaveAttribute('data-picker-primary')
  await rerender(<Question {...kinds} yesKinds={[]} />)
  expect(container.querySelector('[data-decision-picker]')).toBeNull()
})

test('beside a long answer, Clear is not cut off', async () => {
  await render(
    <div data-testid="narrow" style={{ width: 200 }}>
      <DecisionControl
        value="other"
        wayOut={[{ value: 'long', label: 'Paid to somebody else at the end of the quarter' }]}
        wayOutValue="long"
        clearable
        onClear={() => {}}
      />
    </div>,
  )
  const clear = button('Clear').element()
  expect(clear.scrollWidth).toBe(clear.clientWidth)
  const narrow = page.getByTestId('narrow').element().getBoundingClientRect()
  expect(clear.getBoundingClientRect().right).toBeLessThanOrEqual(narrow.right)
})
