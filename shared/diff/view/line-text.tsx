import { cn } from '@quendal/design-system/cn'
import type { CSSProperties } from 'react'
import type { DiffSegment } from '../engine/types'
import { Changed, roomForMark, SafeText } from './marked-text'
import { colouredPieces, type DiffSyntax, type SyntaxToken } from './syntax'
import { WORD_TINTS } from './tints'

interface LineTextProps {
  content: string
  segments?: readonly DiffSegment[] | undefined
  side: 'removed' | 'added'
  tokens?: readonly SyntaxToken[] | undefined
  mode?: DiffSyntax['mode']
}

/** One line of one side: in the colours of its code where they are known, with its changes marked. */
export function LineText({ content, segments, side, tokens, mode }: LineTextProps) {
  const pieces = colouredPieces(content, tokens, segments, side)
  if (pieces) {
    return pieces.map(({ start, text, token, isChanged }) => {
      const style = tokenStyle(token, mode, isChanged)
      if (isChanged) return <Mark key={start} side={side} text={text} style={style} />
      return (
        <span key={start} style={style}>
          <SafeText text={text} />
        </span>
      )
    })
  }
  // A row without a text would have no height.
  if (!segments) return content === '' ? ' ' : <SafeText text={content} />
  return segments.map(({ type, value }, index) => {
    if (type !== 'unchanged' && type !== side) return null
    // biome-ignore lint/suspicious/noArrayIndexKey: the segments of a line have no other name.
    return type === side ? <Mark key={index} side={side} text={value} /> : <SafeText key={index} text={value} />
  })
}

function Mark({ side, text, style }: { side: 'removed' | 'added'; text: string; style?: CSSProperties }) {
  return (
    <Changed type={side} className={cn('rounded-sm', WORD_TINTS[side], roomForMark(text))} style={style}>
      <SafeText text={text} />
    </Changed>
  )
}

/** The colours of code are made for a plain ground. On the tint of a change they need some of the text's own ink. */
function tokenStyle(token: SyntaxToken, mode: DiffSyntax['mode'], isChanged: boolean): CSSProperties {
  const { light, dark, fontStyle = 0 } = token
  const colour = mode === 'dark' ? dark : light
  return {
    color: colour && `color-mix(in srgb, ${colour} ${isChanged ? 45 : 70}%, hsl(var(--foreground)))`,
    fontStyle: fontStyle & 1 ? 'italic' : undefined,
    fontWeight: fontStyle & 2 ? 600 : undefined,
    textDecoration: fontStyle & 4 ? 'underline' : undefined,
  }
}
