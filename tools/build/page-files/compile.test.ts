import { interpretStoredPage, type StoredPageNode } from '@quendal/code-runtime/stored-page'
import { expect, test } from 'vitest'
import { compilePageFile } from './compile'

const SITE = {
  company: { name: 'Northwind' },
  mine: { lists: [{ title: 'Bills', rows: [{ title: 'May' }, { title: 'June' }] }] },
}

const compiled = (source: string) => compilePageFile('page.tsx', source)

/** What is drawn, as markup. */
function drawn(source: string): string {
  const tagsOf = (nodes: readonly StoredPageNode[]): string =>
    nodes
      .map((node) => {
        if (node.t === 'text') return node.v
        if (node.t === 'stand') return `!${node.msg}!`
        const tag = node.t === 'el' ? node.tag : node.name
        const props = Object.entries(node.props).map(([name, value]) => ` ${name}=${value}`)
        return `<${tag}${props.join('')}>${tagsOf(node.kids)}</>`
      })
      .join('')
  return tagsOf(interpretStoredPage(compiled(source), SITE))
}

const page = (body: string, rest = '') =>
  `import { cn, fmt, Icon, useCompany, useMine } from '@quendal/site'\n${rest}\nexport default function Page() { ${body} }`

test.for([
  ['return <p className="a">Hello,{" "}\n  {useCompany().name}!\n</p>', '<p className=a>Hello, Northwind!</>'],
  ['const { lists: [] } = useMine()', ''],
  [
    // biome-ignore lint/suspicious/noTemplateCurlyInString: it is one of the page file.
    'const { lists } = useMine(); return lists[0]?.rows.map((row, at) => <b key={at}>{`${at + 1}. ${row.title}`}</b>)',
    '<b>1. May</><b>2. June</>',
  ],
  ['const { none } = useMine(); return none?.[0].rows.map((row) => <b>{row.title}</b>) ?? "None"', 'None'],
  ['return <a href="/portal">Portal</a>', '<Link href=/portal>Portal</>'],
  ['return <Icon name="phone" size={16} />', '<Icon name=phone size=16></>'],
  ['if (useMine().lists.length > 3) return <p>Many</p>\n const few = "Few"; return <p>{few}</p>', '<p>Few</>'],
  ['return <p className={cn("a", false && "b", { c: true })}>{fmt.number(1200)}</p>', '<p className=a c>1,200</>'],
])('%s draws %s', ([body, markup]) => {
  if (markup) expect(drawn(page(body as string))).toBe(markup)
  else expect(() => compiled(page(body as string))).toThrow(/^page\.tsx:3:\d+: /)
})

test('components come along when they are drawn, and take names of what they get', () => {
  const components = `function Row({ title: text, children }) { return <li>{text}{children}</li> }
    function Unused() { return <Row title="x" /> }`
  const source = page('return <ul><Row title="May"><b>!</b></Row></ul>', components)
  expect(drawn(source)).toBe('<ul><li>May<b>!</></></>')
  const { components: stored, uses, main } = compiled(source)
  expect([Object.keys(stored), uses, main.ps]).toEqual([['Row'], [], []])
  expect(stored.Row?.ps).toEqual([
    {
      kind: 'names',
      names: [
        ['title', 'text'],
        ['children', 'children'],
      ],
    },
  ])
})

test.for([
  ['return <p>&amp;</p>', 'Write the character itself'],
  ['return <p {...useMine()} />', 'An attribute has a plain name'],
  ['return fetch("/")', 'A page file calls hooks'],
  ['let a = 1; while (a) {}', 'A page file has no WhileStatement'],
  ['return <p>', 'page.tsx:3'],
])('%s is refused: %s', ([body, why]) => {
  expect(() => compiled(page(body as string))).toThrow(why)
})
