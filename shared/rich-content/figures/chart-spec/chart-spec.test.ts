import { expect, test } from 'vitest'
import {
  CHART_COLORS,
  type ChartSpec,
  chartAxisWidth,
  chartYDomain,
  labelColumnWidth,
  normalizeChart,
  parseChartSource,
  withSafeChartKeys,
} from './'

const SALES = { data: [{ month: 'May', sales: '3' }, { month: 'June', sales: 'none' }, 'no row'] }
const [FIRST, SECOND] = CHART_COLORS
const sales = { key: 'sales', label: 'sales', color: FIRST }

test.for<[string, unknown, object]>([
  [
    'rows alone',
    SALES,
    {
      type: 'bar',
      xKey: 'month',
      series: [sales],
      data: [
        { month: 'May', sales: 3 },
        { month: 'June', sales: 'none' },
      ],
      stacked: false,
    },
  ],
  ['a type in several words', { ...SALES, type: ' Line Chart' }, { type: 'line' }],
  ['an unknown type', { ...SALES, type: 'constructor', stacked: 'false' }, { type: 'bar', stacked: true }],
  [
    'named series',
    { ...SALES, series: [{ key: 'sales', label: 'Sales', color: 'teal' }, 'costs', {}, { key: 'sales' }] },
    {
      series: [
        { key: 'sales', label: 'Sales', color: 'teal' },
        { key: 'costs', label: 'costs', color: SECOND },
        { key: 'sales', label: 'Sales', color: 'teal' },
      ],
    },
  ],
  [
    'series by the names that other tools give them',
    {
      data: [{ month: 'May', signups: 4, churn: 1 }],
      series: [{ dataKey: 'signups', name: 'Sign-ups' }, { name: 'churn' }],
    },
    {
      series: [
        { key: 'signups', label: 'Sign-ups' },
        { key: 'churn', label: 'churn' },
      ],
    },
  ],
  [
    'dots with names',
    { type: 'scatter', data: [{ city: 'Oslo', x: 4, y: 7 }] },
    { xKey: 'x', dotKey: 'city', series: [{ key: 'y' }] },
  ],
  [
    'rows as pairs',
    { data: [['May', 4]] },
    { xKey: '0', series: [{ key: '1', label: '1', color: FIRST }], data: [{ 0: 'May', 1: 4 }] },
  ],
  [
    'labels beside one list',
    { labels: ['Q1', 'Q2', 'Q3'], data: [4, '5'] },
    {
      xKey: 'label',
      series: [{ key: 'value', label: 'Value', color: FIRST }],
      data: [
        { label: 'Q1', value: 4 },
        { label: 'Q2', value: 5 },
        { label: 'Q3', value: null },
      ],
    },
  ],
  [
    'labels beside lists, of which one is no list of numbers',
    {
      labels: [1],
      datasets: [
        { label: 'A', data: ['x'] },
        { label: 'B', data: [2] },
      ],
    },
    { series: [{ key: 'series1', label: 'B', color: FIRST }], data: [{ label: '1', series1: 2 }] },
  ],
  [
    'labels and lists in its data',
    {
      options: { plugins: { title: { text: 'Rain' } } },
      data: { labels: ['Jan', 'Feb'], datasets: [{ label: 'mm', data: ['147', '110,5'] }] },
    },
    {
      title: 'Rain',
      series: [{ key: 'series1', label: 'mm', color: FIRST }],
      data: [
        { label: 'Jan', series1: 147 },
        { label: 'Feb', series1: 110.5 },
      ],
    },
  ],
  [
    'values under their names',
    { data: { Jan: 3, Feb: 5 } },
    {
      data: [
        { label: 'Jan', value: 3 },
        { label: 'Feb', value: 5 },
      ],
    },
  ],
  [
    'percents as texts',
    {
      type: 'pie',
      data: [
        { label: 'Wind', value: '38 %' },
        { label: 'Sun', value: '17%' },
      ],
    },
    {
      pie: { isPercent: true },
      data: [
        { label: 'Wind', value: 38 },
        { label: 'Sun', value: 17 },
      ],
    },
  ],
  [
    'lists in its series, with their names at the axis',
    {
      type: 'stackedBar',
      xAxis: { categories: ['Q1', 'Q2'] },
      yAxis: { title: { text: 'Thousands' } },
      series: [
        { name: 'Income', data: [120.5, null] },
        { name: 'Costs', data: [98, 101] },
      ],
      source: 'Our own books',
    },
    {
      type: 'bar',
      stacked: true,
      caption: 'Thousands · Source: Our own books',
      series: [{ label: 'Income' }, { label: 'Costs' }],
      data: [
        { label: 'Q1', series1: 120.5, series2: 98 },
        { label: 'Q2', series1: null, series2: 101 },
      ],
    },
  ],
  [
    'labels and values',
    { labels: ['A', 'B'], values: [1, 2] },
    {
      data: [
        { label: 'A', value: 1 },
        { label: 'B', value: 2 },
      ],
    },
  ],
  [
    'points of several sets',
    {
      type: 'scatter',
      datasets: [
        {
          label: 'A',
          data: [
            { x: 1, y: 2 },
            { x: 1, y: 3 },
          ],
        },
        { label: 'B', data: [{ x: 1, y: 5 }] },
      ],
    },
    {
      series: [{ label: 'A' }, { label: 'B' }],
      data: [
        { x: 1, series1: 2 },
        { x: 1, series1: 3, series2: 5 },
      ],
    },
  ],
  [
    'percents that only their name tells',
    { type: 'pie', data: { labels: ['Wind', 'Sun'], datasets: [{ label: 'Share in %', data: [33.4, 14.2] }] } },
    { pie: { isPercent: true }, data: [{ label: 'Wind', series1: 33.4 }, { label: 'Sun' }] },
  ],
  [
    'numbers that name the rows',
    { data: [{ year: '2024', n: '1.5k' }] },
    { xKey: 'year', data: [{ year: '2024', n: 1500 }] },
  ],
  [
    'a donut',
    { type: 'Donut', data: [{ Value: '3', name: 'A' }, { name: 'B' }] },
    {
      type: 'pie',
      donut: true,
      series: [],
      pie: { labelKey: 'name', valueKey: 'Value' },
      data: [
        { name: 'A', Value: 3 },
        { name: 'B', Value: Number.NaN },
      ],
    },
  ],
  ['a donut in words is a pie', { type: 'donut chart', data: [{ x: 'A', y: 1 }] }, { type: 'pie', donut: false }],
])('%s', ([, source, spec]) => expect(normalizeChart(source)).toMatchObject(spec))

test.for<[string, string | true]>([
  ['```JSON\n{"data":[{"a":"x","b":1,},],}\n```', true],
  ['```\n{"data":[{"b":1}]}\n```', 'Chart `data` rows need at least one numeric field to plot.'],
  ['```js\n{"data":[{"a":1,"b":1}]}\n```', 'Chart needs a JSON object with a `type` and `data`.'],
  ['[1]', 'Chart needs a JSON object with a `type` and `data`.'],
  ['{"data":[1]}', 'Chart `data` must be a non-empty array of objects.'],
  ['{"type":"pie","data":[{"a":1}]}', 'Pie `data` items need a label and a numeric value (e.g. {label, value}).'],
])('%j', ([source, answer]) => {
  const chart = parseChartSource(source)
  expect('error' in chart ? chart.error : true).toBe(answer)
})

test('a key from a stranger is a key like any other', () => {
  const chart = parseChartSource('{"data":[{"a":"x","__proto__":"1","constructor":2}]}') as ChartSpec
  expect(chart.series.map(({ key }) => key)).toEqual(['__proto__', 'constructor'])
  expect(Object.entries(chart.data[0] ?? {})).toEqual([
    ['a', 'x'],
    ['__proto__', 1],
    ['constructor', 2],
  ])
  expect(withSafeChartKeys(chart).data).toEqual([{ f0: 'x', f1: 1, f2: 2 }])
})

test('axes begin where the values need it, and are as wide as their longest number', () => {
  const chart = (type: string, ...values: number[]) =>
    normalizeChart({ type, data: values.map((y) => ({ x: 'a', y })) }) as ChartSpec
  expect(chartYDomain(chart('bar', -4, 9))).toEqual([-4, 'auto'])
  expect(chartYDomain(chart('area', 4, 9))).toEqual([0, 'auto'])
  expect(chartYDomain(chart('line', -4, 9))).toEqual(['auto', 'auto'])
  expect(chartYDomain({ ...chart('bar', -4), yMin: 1, yMax: 5 })).toEqual([1, 5])
  expect(
    [chart('line', 1), chart('line', 1234.56789), chart('line', 1e300 / 3)].map((one) => chartAxisWidth(one)),
  ).toEqual([44, 79, 120])
  expect(chartAxisWidth({ ...chart('line', 1234.56789), stacked: true }, true)).toBe(44)
  expect(labelColumnWidth([], 96, 200)).toBe(96)
})
