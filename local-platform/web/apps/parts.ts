/*
 * Builds the pieces of HTML of which the app pages are made. The server renders them, and hono's
 * html escapes the texts put into them. Some pieces carry a script that runs in the browser as
 * soon as it is parsed, so it must stand after the elements it looks for. checklist and notepad
 * share one such script, which finds its fields through its own parent element and keeps them in
 * localStorage under the page's path and the field's name.
 */
import { ownValue } from '@quendal/kit/own-value'
import { html } from 'hono/html'

/**
 * Cards appear in the order of the keys. Values are shown as given, so callers format them first.
 */
export const figures = (entries: Readonly<Record<string, string>>) => html`<div class="figures">
  ${Object.entries(entries).map(([name, value]) => html`<p class="card"><span class="quiet">${name}</span><strong>${value}</strong></p>`)}
</div>`

/** How the states of things look, wherever a cell names one. */
const STATES: Readonly<Record<string, string>> = {
  Open: 'due',
  Waiting: 'due',
  Packed: 'going',
  Shipped: 'good',
  Paid: 'good',
  Returned: 'bad',
}

/**
 * An optional euro or dollar sign, then a digit, then digits, commas and points: €1,140 passes,
 * while 8:00, -5 and +1 206 do not. Null is read as empty text and fails.
 */
const isNumber = (text?: string | null) => /^[€$]?\d[\d,.]*$/.test(text ?? '')

/** Each row is its cells, or one text with bars between them. The first is the head. */
export function table(head: string, ...rows: (string | readonly (string | null)[])[]) {
  // Rows of cells pass through uncut, so a customer's name from the database may hold a bar.
  const cells = rows.map((row) => (typeof row === 'string' ? row.split('|') : row))
  // One cell that is no number, or is null, makes the whole column plain. Head and body ask the
  // same question and so agree. Without rows, every column passes.
  const className = (at: number) => (cells.every((row) => isNumber(row[at])) ? 'number' : '')
  const cellOf = (text: string | null, at: number) => {
    // The whole text of a cell must equal a state's name, in whichever column it stands: Open
    // matches, Open tasks would not.
    const state = ownValue(STATES, text ?? '')
    return html`<td class="${className(at)}">${state ? html`<span class="state ${state}">${text}</span>` : text}</td>`
  }
  return html`<div class="card"><table>
    <thead><tr>${head.split('|').map((cell, at) => html`<th class="${className(at)}">${cell}</th>`)}</tr></thead>
    <tbody>${cells.map((row) => html`<tr>${row.map(cellOf)}</tr>`)}</tbody>
  </table></div>`
}

export const article = (heading: string, text: string) =>
  html`<article class="card"><h2>${heading}</h2><p class="quiet">${text}</p></article>`

/** Keeps the named fields before it in the page's own storage, which shows what a profile remembers. */
const KEEP_FIELDS = html`<script>
  for (const field of document.currentScript.parentElement.querySelectorAll('[name]')) {
    const key = location.pathname + ' ' + field.name
    const property = field.type === 'checkbox' ? 'checked' : 'value'
    field[property] = JSON.parse(localStorage.getItem(key)) ?? field[property]
    field.addEventListener('input', () => localStorage.setItem(key, JSON.stringify(field[property])))
  }
</script>`

/**
 * The text of an item is also its field name and so part of its storage key. Changing the text
 * forgets the tick, and two equal items on a page would share one. The script comes last within
 * the div, because it sees just the fields parsed before it.
 */
export const checklist = (
  items = ['Write down the first thing to do', 'Ask a colleague to look at it', 'Tick this one off'],
) =>
  html`<div class="stack">${items.map((item) => html`<label><input type="checkbox" name="${item}">${item}</label>`)}${KEEP_FIELDS}</div>`

/**
 * The field is named note whatever the label says, so notepads on different paths keep separate
 * texts, while two on one page would overwrite each other.
 */
export const notepad = (label: string) =>
  html`<div class="card"><label>${label}<textarea name="note" rows="8" placeholder="What you type is kept on this computer."></textarea></label>${KEEP_FIELDS}</div>`

/**
 * A button's value picks the function in `asks`. The camera's tracks are stopped at once, as only
 * the permission matters. requestPermission resolves after a refusal too, so anything but granted
 * is thrown to end as 'not available'; a feature that the browser lacks ends there as well. The
 * script binds every button inside main, so another button on the same page would get this handler
 * and find no function for its value.
 */
export const permissionButtons = () => html`<div class="card stack">
  <p>To count a shelf, the scanner needs the camera. It can also note where you are and tell you when stock runs low.</p>
  <p>
    <button class="primary" value="camera">Use Camera</button>
    <button value="location">Use Location</button>
    <button value="notifications">Notify Me</button>
  </p>
  <p class="quiet" role="status">Nothing was asked for yet.</p>
  <script>
    const asks = {
      camera: async () => (await navigator.mediaDevices.getUserMedia({ video: true })).getTracks().forEach((track) => track.stop()),
      location: () => new Promise((resolve, reject) => navigator.geolocation.getCurrentPosition(resolve, reject)),
      notifications: async () => { if (await Notification.requestPermission() !== 'granted') throw new Error() },
    }
    for (const button of document.querySelectorAll('main button')) {
      button.onclick = async () => {
        const outcome = await asks[button.value]().then(() => 'allowed', () => 'not available')
        document.querySelector('[role=status]').textContent = 'Asked for ' + button.value + ': ' + outcome + '.'
      }
    }
  </script>
</div>`

/** Changes the address without loading a page: once at the start, then with each chapter. */
export const chapters = (
  prefix: string,
  texts: Readonly<Record<string, string>>,
) => html`<div class="card stack" data-prefix="${prefix}">
  <p>${Object.keys(texts).map((name) => html`<button value="${name}">${name}</button> `)}</p>
  ${Object.entries(texts).map(([name, text]) => html`<p data-chapter="${name}">${text}</p>`)}
  <script>
    const card = document.currentScript.parentElement
    const buttons = [...card.querySelectorAll('button')]
    const addressOf = (name) => card.dataset.prefix + '?chapter=' + name
    const chapter = () => new URLSearchParams(location.search).get('chapter')
    function show() {
      for (const text of card.querySelectorAll('[data-chapter]')) text.hidden = text.dataset.chapter !== chapter()
      for (const button of buttons) button.classList.toggle('primary', button.value === chapter())
    }
    for (const button of buttons) button.onclick = () => { history.pushState(null, '', addressOf(button.value)); show() }
    addEventListener('popstate', show)
    if (!chapter()) history.replaceState(null, '', addressOf(buttons[0].value))
    show()
  </script>
</div>`
