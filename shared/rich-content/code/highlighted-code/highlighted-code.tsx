/*
 * Draws code line by line, with whatever colours the highlighter has given so far. The code is
 * split into lines at once; coloured lines, JSON accents and diff marks are worked out beside them
 * and joined by index, so a line without colours still has its text. Colours may lag behind a
 * growing text, and `colouredLines` fits them to the code of this render. Each `CodeLine` is
 * memoized and gets plain values where it can, so that unchanged lines are not drawn again.
 */
import { cn } from '@quendal/design-system/cn'
import { useVariableDefinitions } from '@quendal/rich-content/variables/definitions'
import { type CSSProperties, useMemo } from 'react'
import type { Highlight } from '../highlight/code-highlight'
import type { CodeLine as ColouredLine } from '../highlight/token-lines'
import { useHighlightedLines } from '../highlight/use-highlighted-lines'
import { CodeLine, type DiffMark } from './code-line'
import { jsonAccents } from './json-accents'

const JSON_LANGUAGES = ['json', 'jsonc', 'json5', 'jsonl']
const DIFF_LANGUAGES = ['diff', 'patch', 'udiff']

/** Until the theme is there. */
const GROUNDS = { light: '#ffffff', dark: '#1e1e1e' } as const
const INKS = { light: '#000000', dark: '#d4d4d4' } as const

interface HighlightedCodeProps {
  code: string
  language?: string
  mode: 'light' | 'dark'
  showLineNumbers?: boolean
  /** What the first line is numbered. */
  startLine?: number
  wrapLines?: boolean
  /** In pixels. */
  fontSize?: number
  /** By position: 1 is the first line, whatever its number. */
  highlightLines?: readonly number[]
  /** "transparent" leaves ground and ink to what is around. */
  surface?: 'theme' | 'transparent'
  /** In rem. */
  padding?: { readonly y: number; readonly x: number }
  /** "parent" leaves sideways scrolling to what is around. */
  scroll?: 'self' | 'parent'
  accentKinds?: boolean
  className?: string
}

const NO_LINES: readonly number[] = []
const USUAL_PADDING = { y: 1, x: 1 }

/** Code in its colours. What isn't coloured yet is drawn plain at once. */
export function HighlightedCode(props: HighlightedCodeProps) {
  const { code, language, mode, showLineNumbers = false, startLine = 1, wrapLines = true, fontSize = 12 } = props
  const { highlightLines = NO_LINES, surface = 'theme', padding = USUAL_PADDING, scroll = 'self' } = props
  const { accentKinds = true, className } = props

  const highlight = useHighlightedLines(code, language)
  // Only whether definitions are there counts here. Without an array, `{{name}}` stays ordinary
  // code.
  const withVariables = Array.isArray(useVariableDefinitions())
  const texts = useMemo(() => code.split('\n'), [code])
  const coloured = useMemo(() => colouredLines(code, highlight), [code, highlight])
  const hasAccents = accentKinds && JSON_LANGUAGES.includes(language?.trim().toLowerCase() ?? '')
  const accents = useMemo(() => (hasAccents ? jsonAccents(code) : undefined), [hasAccents, code])
  const isDiff = DIFF_LANGUAGES.includes(language?.toLowerCase() ?? '')

  const isOnTheme = surface === 'theme'
  // A `pre` that neither wraps nor scrolls takes the width of its longest line, for the parent to
  // scroll. In the other cases it stays within the parent's width.
  const growsSideways = scroll === 'parent' && !wrapLines
  // The gutter is as wide as the last line's number: 5 lines from 98 end at 102, which makes 3ch
  // and 1rem. `CodeLine` takes the 1rem off again as the gap between number and code.
  const style = {
    fontSize,
    paddingBlock: `${padding.y}rem`,
    '--code-side': `${padding.x}rem`,
    '--code-gutter': `calc(${String(startLine + texts.length - 1).length}ch + 1rem)`,
    ...(isOnTheme && { background: highlight.background?.[mode] ?? GROUNDS[mode], color: INKS[mode] }),
  } as CSSProperties
  return (
    <pre
      data-language={language || 'text'}
      style={style}
      // The keyboard has no other way to scroll it.
      {...(!wrapLines && !growsSideways && { tabIndex: 0 })}
      className={cn(
        'm-0 font-mono leading-normal',
        growsSideways
          ? 'w-max min-w-full'
          : ['max-w-full outline-offset-[-2px]', wrapLines ? 'overflow-x-hidden' : 'overflow-x-auto'],
        className,
      )}
    >
      <code className={cn(`language-${language || 'text'}`, 'block', !wrapLines && 'w-max min-w-full')}>
        {texts.map((text, index) => {
          // Positions count from 1, while `accents` and `coloured` are read by the index from 0.
          const position = index + 1
          const ofLine = accents?.get(index)
          return (
            <CodeLine
              key={position}
              text={text}
              position={position}
              tokens={coloured[index]}
              accents={ofLine && JSON.stringify(ofLine)}
              mode={mode}
              withVariables={withVariables}
              wraps={wrapLines}
              isHighlighted={highlightLines.includes(position)}
              diff={isDiff ? diffMarkOf(text) : undefined}
              number={showLineNumbers ? startLine + index : undefined}
            />
          )
        })}
      </code>
    </pre>
  )
}

/** The coloured lines, as far as they belong to this text. What has come since continues the last of them. */
function colouredLines(code: string, { lines, source }: Highlight): readonly ColouredLine[] {
  const last = lines.at(-1)
  // Colours of a text that this code doesn't continue would fall on the wrong words, so all lines
  // are then drawn plain.
  if (!last || !code.startsWith(source)) return []
  // With the source `let a` and the code `let a = 1\nb`, `end` is 9 and the rest ` = 1` joins the
  // first line as a plain token. The second line has no entry, and `CodeLine` draws it plain.
  const end = code.indexOf('\n', source.length)
  const rest = code.slice(source.length, end === -1 ? code.length : end)
  return rest === '' ? lines : [...lines.slice(0, -1), [...last, { content: rest }]]
}

function diffMarkOf(line: string): DiffMark | undefined {
  // File headers begin with the same signs as changed lines, so they have to be sorted out first.
  if (line.startsWith('+++') || line.startsWith('---')) return undefined
  if (line.startsWith('+')) return 'add'
  if (line.startsWith('-')) return 'remove'
  return line.startsWith('@@') ? 'hunk' : undefined
}
