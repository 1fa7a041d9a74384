import { Drawing } from '@quendal/diagrams/charts'
import { watchMessages } from '@quendal/window-layer/in-page/messages'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

test('whoever walks through a chart by arrow keys hears its figures', async () => {
  const week = (label: string, enquiries: number, deliveries: number) => ({
    label,
    groups: {},
    values: { enquiries, deliveries },
    n: 1,
  })
  const { container } = await render(
    <div style={{ width: 400 }}>
      <Drawing
        kind="column"
        label="New each week"
        points={[week('Last week', 4, 2), week('This week', 13, 7)]}
        series={['enquiries', 'deliveries']}
        config={{ enquiries: { label: 'Enquiries' }, deliveries: { label: 'Deliveries' } }}
        height={220}
      />
    </div>,
  )
  const said: string[] = []
  watchMessages(document, (text) => void said.push(text))
  const surface = () => container.querySelector<SVGSVGElement>('.recharts-surface')
  await expect.poll(surface).not.toBeNull()
  surface()?.focus()
  await userEvent.keyboard('{ArrowRight}')
  await expect.poll(() => said.at(-1)).toBe('This week, Enquiries 13, Deliveries 7')
  await userEvent.keyboard('{ArrowLeft}')
  await expect.poll(() => said.at(-1)).toBe('Last week, Enquiries 4, Deliveries 2')
})
