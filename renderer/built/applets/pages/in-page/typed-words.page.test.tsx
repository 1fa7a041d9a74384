/*
 * Plays a page that dies and is loaded again: one follower keeps what is typed, and a second one
 * gets those words and types them into the forms drawn after it. The words go from the first to
 * the second through the list that typedWords hands to keep. What an applet has heard is read from
 * the JSON that its form shows, not from the fields. Each follower must end before its form is
 * taken away, or it would take the words for sent.
 */
import { wordsBefore } from '@quendal/kit/words-before'
import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type TypedWord, typedWords } from './typed-words'

interface Row {
  readonly name: string
  readonly note: string
}

/** An applet's own form for each row, which shows below what it would save. */
function Form({ row, onSent }: { row: Row; onSent?: () => void }) {
  // The row counts at the first drawing alone; after that the form goes by its own values.
  const [values, setValues] = useState(row)
  // Builds on the latest values, so name and note both stay when they are typed back one right
  // after the other.
  const change = (change: Partial<Row>) => setValues((before) => ({ ...before, ...change }))
  return (
    <form>
      <input aria-label="Name" value={values.name} onChange={({ target }) => change({ name: target.value })} />
      <textarea aria-label="Note" value={values.note} onChange={({ target }) => change({ note: target.value })} />
      <input type="password" aria-label="Password" />
      <button
        type="button"
        onClick={() => {
          // The fields get other values than what was typed in them, by which typedWords knows
          // that the words are done with.
          setValues(row)
          onSent?.()
        }}
      >
        Send
      </button>
      <output>{JSON.stringify(values)}</output>
    </form>
  )
}

const NEW: Row = { name: '', note: '' }

/** A page that has the words of the one before it, whose process has died. */
function follow(before: readonly TypedWord[] = []) {
  // Starts with the given words, as keep is called only when the list changes.
  const kept: { words: readonly TypedWord[] } = { words: before }
  const keep = (words: readonly TypedWord[]) => {
    kept.words = words
  }
  const typed = typedWords(document, keep, wordsBefore)
  // Some tests have ended it by then, and a second end does nothing.
  onTestFinished(() => typed.end())
  // Mostly there is no form yet, so the words wait until the observer sees one drawn.
  typed.bringBack(before)
  return { kept, textsKept: () => kept.words.map(({ text }) => text), end: () => typed.end() }
}

const saved = () => [...document.querySelectorAll('output')].map((output) => JSON.parse(output.textContent))

async function typeAndDie(rows: readonly Row[]): Promise<readonly TypedWord[]> {
  const { kept, textsKept, end } = follow()
  const drawn = await render(rows.map((row) => <Form key={row.name} row={row} />))
  await page.getByLabelText('Name').first().fill('Order A')
  await page.getByLabelText('Note').first().fill('Half a thought')
  await page.getByLabelText('Password').first().fill('secret')
  // The password was typed too, but fields of its type are left out.
  expect(textsKept()).toEqual(['Order A', 'Half a thought'])
  // Comes before the form goes. Otherwise the observer would find the fields gone and keep an
  // empty list.
  end()
  await drawn.unmount()
  return kept.words
}

test('what was typed is there again, for the applet too, however late its form is drawn', async () => {
  const words = await typeAndDie([NEW])
  const { textsKept } = follow(words)
  // Words that still wait for their field are kept as well, so a second reload would not lose
  // them.
  expect(textsKept()).toEqual(['Order A', 'Half a thought'])
  await render(<Form row={NEW} />)
  await expect.poll(saved).toEqual([{ name: 'Order A', note: 'Half a thought' }])
  expect(textsKept()).toEqual(['Order A', 'Half a thought'])
})

// In the first case the fields have other values than before. In the second the first form is just
// as empty as the old one, and what tells is that there are two fields of each name instead of
// one.
test.for<[string, readonly Row[]]>([
  ['another row stands there', [{ name: 'Order 7', note: 'Fragile' }]],
  ['another row has come before it', [NEW, { name: 'x', note: '' }]],
])('nothing is typed where %s', async ([, rows]) => {
  const words = await typeAndDie([NEW])
  follow(words)
  await render(rows.map((row) => <Form key={row.name} row={row} />))
  // The next drawing would bring it.
  await page.getByRole('button', { name: 'Send' }).first().click()
  expect(saved()).toEqual(rows)
})

test('a note about one customer is in no other’s record, where both have nothing but fields', async () => {
  // The labels are attributes, so no text on the page says whose record it is. What stands in the
  // fields ahead has to tell: without digits, 14:59 and Bob give ": Bob", and Eve's record gives
  // ": Eve".
  const customer = (name: string, time: string) => (
    <>
      <input aria-label="Seen at" defaultValue={time} />
      <Form row={{ name, note: '' }} />
    </>
  )
  const { kept, end } = follow()
  const bob = await render(customer('Bob', '14:59'))
  // Being in the field without typing leaves Bob as the page's own value, so it still counts among
  // what stands ahead of the note.
  await page.getByLabelText('Name').click()
  await page.getByLabelText('Note').fill('Pays late')
  end()
  await bob.unmount()

  const { end: leave } = follow(kept.words)
  const eve = await render(customer('Eve', '15:00'))
  // The next drawing would bring it.
  await eve.rerender(customer('Eve', '15:00'))
  expect(saved()).toEqual([{ name: 'Eve', note: '' }])
  // This follower still has the note waiting, and would otherwise also type it into Bob's form
  // below.
  leave()
  await eve.unmount()

  follow(kept.words)
  // Another time, but without digits it is ": Bob" again, so the note fits.
  await render(customer('Bob', '15:01'))
  await expect.poll(saved).toEqual([{ name: 'Bob', note: 'Pays late' }])
})

test('what was sent is forgotten, and what waits for its field goes with the next press', async () => {
  const words = await typeAndDie([NEW])
  const { textsKept } = follow(words)
  // Stands ahead of the form, so what the page says before the fields is different once something
  // was sent.
  const sent = document.body.appendChild(document.createElement('p'))
  onTestFinished(() => sent.remove())
  await render(<Form row={NEW} onSent={() => sent.replaceChildren('Sent')} />)
  // The press must come after the words are back, since a press gives up those that still wait.
  await expect.poll(() => saved()[0]?.name).toBe('Order A')
  await page.getByRole('button', { name: 'Send' }).click()
  await expect.poll(textsKept).toEqual([])

  const later = follow(words)
  await page.getByRole('button', { name: 'Send' }).click()
  // A press tells twice: first with the words that nobody can see marked as lost, then without
  // them. The empty list is the last one kept.
  expect(later.textsKept()).toEqual([])
})

test('whoever opens another row finds nothing in it that was typed in the one before the reload', async () => {
  const words = await typeAndDie([NEW])
  follow(words)
  function Rows() {
    const [isOpen, setOpen] = useState(false)
    return (
      <>
        {/* Many applets have rows that are no buttons. */}
        <p onPointerUp={() => setOpen(true)}>Eve</p>
        {isOpen && <Form row={NEW} />}
      </>
    )
  }
  await render(<Rows />)
  // The words are given up when the pointer goes down, and the form is there only once it goes up,
  // so they can't reach it.
  await page.getByText('Eve').click()
  await expect.poll(saved).toEqual([NEW])
  // The next drawing would bring it.
  await page.getByRole('button', { name: 'Send' }).click()
  expect(saved()).toEqual([NEW])
})

test('a reply stays with the one to whom it was written, also where somebody else has come before them', async () => {
  // All fields here have the same label, so they differ by their number in the page and by the
  // name ahead of them.
  const inbox = (names: readonly string[]) =>
    render(
      names.map((name) => (
        <p key={name}>
          {name} <input aria-label="Reply" />
        </p>
      )),
    )
  const replies = () => [...document.querySelectorAll('input')].map(({ value }) => value)
  const { kept, end } = follow()
  const before = await inbox(['Bob', 'Cleo'])
  await page.getByLabelText('Reply').last().fill('You get 5200')
  end()
  await before.unmount()

  follow(kept.words)
  // Bob now has the second of two fields, as Cleo had. Place and count fit, and only the name
  // ahead keeps the reply out.
  const changed = await inbox(['Eve', 'Bob'])
  // The next drawing would bring it.
  await changed.rerender(<p>Nobody</p>)
  expect(replies()).toEqual([])
  await changed.unmount()
  // Eve is first instead of Bob, which doesn't matter: for the second field, what is said after
  // the first one counts. The reply has waited through the drawings in between.
  await inbox(['Eve', 'Cleo'])
  await expect.poll(replies).toEqual(['', 'You get 5200'])
})

test('a letter asks no more of a page in which much has been filled in', async () => {
  // The spies count and still call the real thing.
  const searches = vi.spyOn(document, 'querySelectorAll')
  const labels = vi.spyOn(HTMLInputElement.prototype, 'labels', 'get')
  onTestFinished(() => {
    searches.mockRestore()
    labels.mockRestore()
  })
  async function askedAfter(fields: number): Promise<number> {
    const { textsKept, end } = follow()
    const { container, unmount } = await render(
      Array.from({ length: fields }, (_, index) => (
        <label key={String(index)}>
          Question {index} <input />
        </label>
      )),
    )
    for (const field of container.querySelectorAll('input')) {
      field.focus()
      document.execCommand('insertText', false, 'Tea')
    }
    // Forgets what filling in the fields has asked, so that the count is for the one letter below.
    searches.mockClear()
    labels.mockClear()
    document.execCommand('insertText', false, 's')
    const asked = searches.mock.calls.length + labels.mock.calls.length
    // Shows that the letter was heard and that all the other fields were still being kept when it
    // was counted.
    expect(textsKept()).toEqual([...Array(fields - 1).fill('Tea'), 'Teas'])
    end()
    await unmount()
    return asked
  }
  // The numbers must be equal, not just small: anything asked once for each field would make 30
  // cost more than 3.
  expect(await askedAfter(30)).toBe(await askedAfter(3))
})
