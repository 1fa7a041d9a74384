import { wordsBefore } from '@quendal/kit/words-before'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { inert } from '../testing/inert'
import { typedWords } from './typed-words'

function draw(html: string): HTMLElement {
  const box = document.body.appendChild(document.createElement('div'))
  box.innerHTML = html
  return box
}

/** A letter in a form of so many fields, of which all have been filled in. */
async function letterIn(fields: number): Promise<number> {
  const form = draw(Array.from({ length: fields }, (_, at) => `<label>Question ${at} <input></label>`).join(''))
  const typed = typedWords(document, () => {}, wordsBefore)
  const type = () => document.execCommand('insertText', false, 'a')
  for (const field of form.querySelectorAll('input')) {
    field.focus()
    type()
  }
  const time = await timeOf(() => {
    for (let letter = 0; letter < 10; letter++) type()
  })
  typed.end()
  form.remove()
  return time
}

const MAIL = '<p class="mail" style="color: red">Dear Ada, <a href="https://tea.example/?id=5">here</a> it is.</p>'

benchmark('HTML apps with much in them', async (row) => {
  const [longForm, shortForm] = [await letterIn(300), await letterIn(30)]
  row('a letter in a form of 300 filled fields, against 30', ratio(longForm, shortForm), 'at most 10×')

  const mails = Array.from({ length: 1000 }, (_, at) => `${MAIL.repeat(5)} ${at}`)
  const first = await timeOf(() => inert(mails), 1)
  const again = await timeOf(() => inert(mails))
  row('1,000 mails that are read again, against the first time', ratio(again, first), 'at most 0.1×')
})
