// Which card the person has in hand. A card that comes back by itself must neither take its place nor its answer.

export interface Hand {
  /** The stop that the person has touched last; nothing once it is answered or left. */
  readonly touched: string | null
  /** The stop in front. */
  readonly front: string | undefined
  /** A box is open over the card, or the card is just leaving. */
  readonly isBusy: boolean
}

/** Whether that stop has to wait until the one in hand is answered or left. */
export const holdsAnother = ({ touched, front, isBusy }: Hand, coming: string): boolean =>
  isBusy || (touched !== null && touched === front && front !== coming)

/** Tells a card from the next one, and from itself when it comes in anew. */
export const showingKey = (front: string | undefined, serial: number): string => `${serial} ${front}`
