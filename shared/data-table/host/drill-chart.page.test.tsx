import { emptyQuestion } from '@quendal/data-table/rules/drill/change-question'
import { chartAnswers } from '@quendal/data-table/rules/drill/chart-answers'
import { readRows } from '@quendal/data-table/rules/drill/row-values'
import { drillVocabulary } from '@quendal/data-table/rules/drill/vocabulary'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DrillChart } from './drill-chart'

test('money is short at the axis, and written as the table writes it where it can be read', async () => {
  const rows = [
    { at: '2025-01-05', total: 120_000 },
    { at: '2025-02-05', total: 90_000 },
  ]
  const columns = [
    { accessorKey: 'at', format: { id: 'date' } },
    { accessorKey: 'total', format: { id: 'currency' } },
  ] as const
  const model = { ...drillVocabulary(columns, rows), timeZone: 'UTC' }
  const question = { ...emptyQuestion(), by: ['at:month'], show: ['sum_total'] }
  const answers = chartAnswers(readRows(rows, model), question, model, {})
  await render(
    <div style={{ width: 500 }}>
      <DrillChart {...model} {...{ question, answers }} height={240} error={null} />
    </div>,
  )
  await expect.element(page.getByText('$120k', { exact: true })).toBeVisible()
  expect(document.body.textContent).toContain('$120,000.00')
})
