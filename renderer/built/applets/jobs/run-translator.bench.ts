import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { translateRunStream } from './run-translator'

const WORDS = ['The ', 'order ', '<b>', 'leaves ', '</b>', 'on ', 'Monday.\n\n']

function translate(count: number): void {
  const take = translateRunStream()
  for (let word = 0; word < count; word++) take({ event: 'chunk', data: { text: WORDS[word % WORDS.length] } })
}

benchmark('An answer with ten times as many words, as applets get it', async (row) => {
  translate(2000)
  const short = await timeOf(() => translate(8000))
  row('its time against that of the shorter one', ratio(await timeOf(() => translate(80_000)), short), '10×')
})
