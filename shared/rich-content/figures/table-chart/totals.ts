// A row that sums up the others would stand beside them as one more bar, and flatten them all.
import type { ChartSeries, ChartSpec } from '../chart-spec/chart-spec'
import type { DelimitedTable } from './delimited-table'
import { cellText, detectTableRoles } from './roles'

// biome-ignore format: a list of words reads better in rows
const TOTALS = new Set([
  'total', 'totals', 'grand total', 'subtotal', 'sum', 'overall total', 'summe', 'gesamt', 'gesamtsumme', 'insgesamt',
  'zwischensumme', 'total general', 'suma', 'suma total', 'total général', 'somme', 'totale', 'somma', 'soma',
  'total geral', 'totaal', 'totalt', 'summa', 'i alt', 'yhteensä', 'razem', 'łącznie', 'ogółem', 'celkem', 'összesen', 'toplam',
  'σύνολο', 'итого', 'всего', 'сумма', 'разом', 'усього', '合計', '総計', '小計', '計', '合计', '总计', '小计', '總計',
  '합계', '총계', '총합', 'المجموع', 'الإجمالي', 'الاجمالي', 'مجموع', 'جمع کل', 'סה"כ', 'סה״כ', 'סך הכל', 'कुल',
  'योग', 'รวม', 'รวมทั้งหมด', 'tổng', 'tổng cộng', 'jumlah',
])

/** Whether a row or a column that is called so sums up the others. */
const isTotal = (words: string): boolean =>
  TOTALS.has(
    words
      .replaceAll(/[*_]/g, '')
      .replace(/\s*(?:\(.*\)|[:：])\s*$/, '')
      .trim()
      .toLowerCase(),
  )

/** The table without the rows that are called a total, and what those are called. */
export function withoutTotals(table: DelimitedTable): { readonly table: DelimitedTable; readonly totals: string[] } {
  const category = detectTableRoles(table)?.categoryCol ?? 0
  const nameOf = (row: DelimitedTable['rows'][number]) => cellText(row[category])
  const rows = table.rows.filter((row) => !isTotal(nameOf(row)))
  if (rows.length < 2 || rows.length === table.rows.length) return { table, totals: [] }
  return { table: { ...table, rows }, totals: table.rows.map(nameOf).filter(isTotal) }
}

/** Whether a column is called a total, and is one of the columns beside it. */
export function sumsUpOthers({ series, data }: ChartSpec, { key, label }: ChartSeries): boolean {
  const others = series.filter((other) => other.key !== key)
  if (others.length < 2 || !isTotal(label)) return false
  return data.every((row) => {
    const sum = others.reduce((all, other) => all + Number(row[other.key] ?? 0), 0)
    const total = Number(row[key] ?? 0)
    return Math.abs(sum - total) <= Math.abs(total) / 100
  })
}
