import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { mendForScreenReaders } from './mend-for-screen-readers'

const list = document.body.appendChild(document.createElement('ul'))

const timeFor = (rows: number) =>
  timeOf(async () => {
    list.innerHTML = '<li>See <a href="#">the order</a> <label><input type="checkbox"> Done</label></li>'.repeat(rows)
    await new Promise((resolve) => setTimeout(resolve))
  })

benchmark('A list that is drawn anew while a screen reader runs', async (row) => {
  mendForScreenReaders(document)
  row('1,000 rows, against 100', ratio(await timeFor(1000), await timeFor(100)), 'about 10×')
})
