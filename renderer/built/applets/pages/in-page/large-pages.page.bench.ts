import { wordsBefore } from '@quendal/kit/words-before'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { inert } from '../testing/inert'
import { holdMovedPlaces } from './moved-places'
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

const beforeNews = holdMovedPlaces(document)

/** What comes by itself, where so many buttons can be seen. */
async function newsBeside(buttons: number): Promise<number> {
  const roster = draw('<button style="width: 15px; height: 15px; padding: 0">+</button>'.repeat(buttons))
  const time = await timeOf(() => {
    for (let news = 0; news < 10; news++) {
      beforeNews()
      // Whoever scrolls knows what moves by that, so the next news look anew.
      document.body.dispatchEvent(new WheelEvent('wheel', { bubbles: true }))
    }
  })
  roster.remove()
  return time
}

const MAIL = '<p class="mail" style="color: red">Dear Ada, <a href="https://tea.example/?id=5">here</a> it is.</p>'

benchmark('HTML apps with much in them', async (row) => {
  // What came right after a letter would be taken for its own doing.
  const [manyButtons, fewButtons] = [await newsBeside(1000), await newsBeside(100)]
  row('news beside 1,000 buttons, against 100', ratio(manyButtons, fewButtons), 'about 10×')
  const [longForm, shortForm] = [await letterIn(300), await letterIn(30)]
  row('a letter in a form of 300 filled fields, against 30', ratio(longForm, shortForm), 'at most 10×')

  const mails = Array.from({ length: 1000 }, (_, at) => `${MAIL.repeat(5)} ${at}`)
  const first = await timeOf(() => inert(mails), 1)
  const again = await timeOf(() => inert(mails))
  row('1,000 mails that are read again, against the first time', ratio(again, first), 'at most 0.1×')
})
