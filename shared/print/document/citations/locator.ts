export interface Locator {
  readonly label?: string
  readonly locator?: string
  readonly suffix?: string
}

const FORMS = {
  page: ['p', 'pp', 'p.', 'pp.', 'page', 'pages'],
  chapter: ['chap', 'chaps', 'chap.', 'chaps.', 'chapter', 'chapters', 'ch.'],
  section: ['§', '§§', 'sec', 'secs', 'sec.', 'secs.', 'section', 'sections'],
  figure: ['fig', 'figs', 'fig.', 'figs.', 'figure', 'figures'],
  paragraph: ['para', 'paras', 'para.', 'paras.', 'paragraph', 'paragraphs', '¶'],
  volume: ['vol', 'vols', 'vol.', 'vols.', 'volume', 'volumes'],
  line: ['l.', 'll.', 'line', 'lines'],
  note: ['n.', 'nn.', 'note', 'notes'],
}

const LONGEST_FIRST = Object.entries(FORMS)
  .flatMap(([label, forms]) => forms.map((form) => ({ label, form })))
  .sort((one, other) => other.form.length - one.form.length)

const isLetter = (sign: string | undefined) => sign !== undefined && /\p{L}/u.test(sign)

/** A label is a word of its own: "preface" begins with none. */
function labelIn(text: string) {
  const lower = text.toLowerCase()
  return LONGEST_FIRST.find(
    ({ form }) => lower.startsWith(form) && !(isLetter(form.at(-1)) && isLetter(lower[form.length])),
  )
}

const runsOf = (run: string) => new RegExp(`^${run}(?:\\s*[-–,]\\s*${run})*`, 'iu')
const LABELLED_RUNS = runsOf(String.raw`[\divxlcdm]+(?![\p{L}\p{N}])`)
const PAGE_RUNS = runsOf(String.raw`\d+\p{L}?(?![\p{L}\p{N}])`)

/** Reads what stands behind a citation's key: "pp. 33–35", "chapter 4", or words. */
export function parseLocator(written: string): Locator {
  const text = written.trim()
  if (text === '') return {}
  const known = labelIn(text)
  const rest = known ? text.slice(known.form.length).trim() : text
  const locator = (known ? LABELLED_RUNS : PAGE_RUNS).exec(rest)?.[0]
  if (locator === undefined) return known && rest !== '' ? { label: known.label, locator: rest } : { suffix: text }
  const suffix = rest.slice(locator.length).trim()
  return { label: known?.label ?? 'page', locator, ...(suffix && { suffix }) }
}
