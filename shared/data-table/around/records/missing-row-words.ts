import type { MissingRowAnswer } from '@quendal/data-table/model/settings/opening-settings'

interface LookUp {
  /** What a row is, such as "order". */
  readonly noun: string
  readonly isRunning: boolean
  readonly answer: MissingRowAnswer | null | undefined
}

/** Why a row that was asked for isn't there. */
export function missingRowTitle({ noun, isRunning, answer }: LookUp): string {
  if (isRunning) return `Looking up this ${noun}…`
  const sentence =
    answer?.status === 'no_access'
      ? `You don't have access to this ${noun}`
      : answer?.status === 'archived'
        ? `This ${noun} is archived`
        : `This ${noun} isn't in this list`
  return answer?.title ? `${sentence}: ${answer.title}` : sentence
}
