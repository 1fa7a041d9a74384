// Goes from card to card: on after an answer, and wherever the person wants to look.
import { stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type { DeckOp } from '@quendal/design-system/deck-rules/records'
import { cardStepId } from '@quendal/design-system/deck-rules/steps'
import { nextOpen } from './deck-position'
import { type SharedRun, walkNow } from './shared-run'
import type { RunSigns } from './signs'
import { stepAside } from './step-aside'
import type { RunTurning } from './turning'

export function runWalking(run: SharedRun, { say, hint }: RunSigns, { turn }: RunTurning) {
  const { controller, parts, latest, patch } = run

  /** Shows what comes next, and answers its text when it is a card. */
  function goOn(after: number): string | undefined {
    const { props } = latest.current
    const walk = walkNow(run)
    // Queued cards come before the next open one, but only if they are still in the walk and not
    // done. With a and b queued and a done, b is taken and a stays in the queue.
    const waiting = parts.comeNext.find((id) =>
      walk.steps.some((step) => step.id === cardStepId(id) && !walk.isDone(step)),
    )
    parts.comeNext = parts.comeNext.filter((id) => id !== waiting)
    if (waiting) parts.comesUnasked = true
    const next = waiting ? walk.steps.find(({ id }) => id === cardStepId(waiting)) : nextOpen(walk, after)
    // A step is named only when the deck browses or a queued card must come; otherwise null leaves
    // the place to the controller.
    controller.browse(props.browse || waiting ? (next?.id ?? null) : null)
    return next?.kind === 'card' ? next.item.text : undefined
  }

  function browseTo(stepId: string | null): void {
    patch({
      touched: null,
      hint: null,
      enterFrom: null,
      reviews: false,
      endOfSet: false,
      box: null,
      detailsOpen: false,
    })
    controller.browse(stepId)
  }

  /** Goes one card on or back, and answers whether it did. */
  function step(by: 1 | -1): boolean {
    const now = latest.current
    const { props, state, item } = now
    const { labels } = props
    const blocked = parts.busy || parts.stopDemo || state.box || state.detailsOpen || state.locked || state.reviews
    if (!props.browse || blocked) return false
    // Asked of the controller itself, so an answer given since the last render counts.
    const isAnswered = item !== null && controller.read().state.answers[item.id] !== undefined
    const aside = stepAside(by, { ...now, isAnswered })
    switch (aside.leads) {
      case 'nowhere':
        return false
      case 'to-its-back':
        turn()
        return false
      case 'to-its-grades':
        hint(labels.gradeFirst)
        return false
      case 'past-the-last':
        // The walk does not move here: endOfSet alone marks the place past the last card, and a
        // step back clears it.
        patch({ endOfSet: true })
        say(labels.endOfSet)
        return false
      case 'back-to-the-last':
        patch({ endOfSet: false })
        say(`${labels.browseBack}: ${item?.text ?? ''}`)
        return true
      case 'to-a-stop': {
        browseTo(aside.stop.id)
        const text = aside.stop.kind === 'card' ? aside.stop.item.text : labels.pick
        say(`${by === 1 ? labels.browseForward : labels.browseBack}: ${text}`)
        return true
      }
      default:
        // Fails to compile when StepAside gains a case that this switch does not handle.
        return aside satisfies never
    }
  }

  /** On from a quiz's revealed attempt. */
  function next(): void {
    // The index is read before browse(null), so goOn searches on from the card that was just left.
    const { index, state } = latest.current
    patch({ touched: null, hint: null, enterFrom: null, serial: state.serial + 1 })
    controller.browse(null)
    const text = goOn(index)
    if (text !== undefined) say(text)
  }

  function previous(): (() => void) | undefined {
    const { walk, index, props } = latest.current
    if (!props.revealAttempt) return undefined
    // Looks for cards only and passes over other stops. Without the lower bound, an index of -1
    // would make slice(0, -1) return nearly the whole walk instead of nothing.
    const before = walk.steps.slice(0, Math.max(0, index)).findLast((step) => step.kind === 'card')
    // Hands back the move instead of making it, so undefined tells the caller that there is no
    // earlier card.
    return before && (() => browseTo(before.id))
  }

  /** Notes the card that the person has picked as the best of its group, and goes on. */
  function pick(group: string, itemId: string): void {
    const { index, state } = latest.current
    const op: DeckOp = { kind: 'pick', group, itemId }
    // The commit is not awaited; the deck goes on at once.
    void controller.commit(stepOfOps(controller.read().state, [op], () => undefined))
    patch({ touched: null, serial: state.serial + 1, enterFrom: null })
    goOn(index)
  }

  return { goOn, browseTo, step, next, previous, pick }
}

export type RunWalking = ReturnType<typeof runWalking>
