// The three fields that are made of others, in one page.
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { TimeRangeField } from '@quendal/design-system/time-range-field'
import type { DateRange } from '@quendal/design-system/typed-dates'
import { WeekdayField } from '@quendal/design-system/weekday-field'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DateRangeField } from '.'

test('a start past the end takes it along; without a start the end is free', async () => {
  const reported = vi.fn()
  function Period() {
    const [value, setValue] = useState<DateRange>({ start: '2024-03-01', end: '2024-03-31' })
    reported(value)
    return <DateRangeField aria-label="Period" value={value} onValueChange={setValue} />
  }
  await render(<Period />)
  const [start, end] = [named('textbox', 'Period: start'), named('textbox', 'Period: end')]
  await click(start)
  await userEvent.keyboard('june 1 2024{Enter}')
  expect(reported).toHaveBeenLastCalledWith({ start: '2024-06-01', end: '2024-06-01' })
  await click(end)
  await userEvent.keyboard('may 1 2024{Enter}')
  await expect.element(end).toBeInvalid()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Pick Jun 1, 2024 or later')
  await expect.element(end).toHaveAccessibleDescription('Pick Jun 1, 2024 or later')
  await userEvent.keyboard('{Escape}')
  await click(start)
  await userEvent.keyboard('{Backspace}{Enter}')
  await click(end)
  await userEvent.keyboard('may 1 2024{Enter}')
  expect(reported).toHaveBeenLastCalledWith({ start: null, end: '2024-05-01' })
})

test('an emptied time is not reported and comes back', async () => {
  const [onStartChange, onEndChange] = [vi.fn(), vi.fn()]
  await render(<TimeRangeField start="09:00" end="17:00" {...{ onStartChange, onEndChange }} />)
  await click(named('textbox', 'from'))
  await userEvent.keyboard('{Backspace}{Enter}')
  await expect.element(named('textbox', 'from')).toHaveValue('9:00 AM')
  await click(named('textbox', 'to'))
  await userEvent.keyboard('2{Enter}')
  expect([onStartChange.mock.calls, onEndChange.mock.calls]).toEqual([[], [['02:00']]])
})

test('weekdays are reported from Sunday on, whichever comes first', async () => {
  const onDaysChange = vi.fn()
  const { rerender } = await render(<WeekdayField days={[1, 1]} locale="de" onDaysChange={onDaysChange} />)
  expect(page.getByRole('button').elements()[0]?.textContent).toBe('MontagMo')
  await click(button('Sonntag'))
  await click(button('Montag'))
  expect(onDaysChange.mock.calls).toEqual([[[0, 1]], [[]]])
  await rerender(<WeekdayField days={[]} locale="de" weekStart={6} />)
  expect(page.getByRole('button').elements()[0]?.textContent).toBe('SamstagSa')
})
