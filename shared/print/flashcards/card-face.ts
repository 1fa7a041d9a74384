import type { Card, FlashcardSettings } from './deck'
import { backText, type CardText, frontText } from './face-html'

export type Side = 'front' | 'back'

/** How the parts of a card are called on its kind of sheet. */
interface FaceClasses {
  readonly number: string
  readonly side: string
  readonly box: string
  readonly text: string
}

function textStyle(side: Side, { lightBackText, mirrorBack }: FlashcardSettings): string {
  const styles = side === 'back' ? [lightBackText && 'color: #777', mirrorBack && 'transform: scaleX(-1)'] : []
  const style = styles.filter(Boolean).join('; ')
  return style && ` style="${style}"`
}

function textOf(card: Card, side: Side): CardText {
  return side === 'front' ? frontText(card.front.text) : backText(card.back.text)
}

/** What stands on one side of a card that is cut out of a sheet. */
export function cardFace(card: Card, side: Side, settings: FlashcardSettings, classes: FaceClasses): string {
  const { classes: more, isList, html } = textOf(card, side)
  const number = settings.showCardNumber ? `<span class="${classes.number}">#${card.number}</span>` : ''
  const label = settings.showSideLabel
    ? `<span class="${classes.side}">${side === 'front' ? 'Front' : 'Back'}</span>`
    : ''
  const box = `${classes.box}"${isList ? ' style="align-items: flex-start"' : ''}`
  return `${number}${label}<div class="${box}><div class="${classes.text}${more}"${textStyle(side, settings)}>${html}</div></div>`
}
