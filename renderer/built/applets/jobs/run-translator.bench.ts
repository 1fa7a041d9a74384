import { createTurnStore, turnVisibleText } from '@quendal/intelligence/turn'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { RunTranslator } from './run-translator'

const WORDS = ['The ', 'order ', '<b>', 'leaves ', '</b>', 'on ', 'Monday.\n\n']
/** So many words of a quick answer come before applets are told of them. */
const TOLD_AT_ONCE = 20

function translate(count: number): void {
  const message = createTurnStore()
  const translator = new RunTranslator()
  for (let word = 0; word < count; word++) {
    message.apply({ type: 'text', delta: WORDS[word % WORDS.length] ?? '' })
    if (word % TOLD_AT_ONCE === 0) translator.grow(turnVisibleText(message.getSnapshot()))
  }
}

benchmark('An answer with ten times as many words, as applets get it', async (row) => {
  translate(2000)
  const short = await timeOf(() => translate(8000))
  row('its time against that of the shorter one', ratio(await timeOf(() => translate(80_000)), short), '10×')
})
