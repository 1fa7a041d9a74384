// What a change will do, as the server works it out before it is made.

export interface ChangeItem {
  readonly id: string
  readonly title?: string | null
  readonly type?: string | null
  readonly table?: string | null
}

export interface ChangeGroup {
  /** "stay" for what does not change. */
  readonly action: string
  readonly noun: string
  readonly noun_plural?: string | null
  readonly count: number
  readonly count_is_estimate?: boolean
  readonly sample?: readonly ChangeItem[]
  readonly type?: string | null
  readonly table?: string | null
  readonly rule_id?: string | null
}

export interface ChangeWarning {
  readonly kind: string
  readonly severity?: string | null
  readonly message?: string | null
  readonly noun?: string | null
  readonly count?: number | null
  readonly items?: readonly ChangeItem[]
  readonly users?: readonly ChangeItem[]
}

export interface ChangeChoice {
  readonly value: string
  readonly label: string
  /** What choosing it leads to. */
  readonly consequence?: string | null
}

export interface ChangeQuestion {
  readonly id: string
  readonly kind: string
  readonly prompt: string
  readonly options: readonly ChangeChoice[]
  /** Further choices. One may be "skip". */
  readonly way_out?: readonly ChangeChoice[]
  readonly items?: { readonly sample?: readonly ChangeItem[]; readonly count?: number }
  readonly suggested?: string | null
}

interface Counted {
  readonly count: number
  /** There may be more. */
  readonly at_least?: boolean
}

/** Who can open the chosen items before and after. */
export interface ChangeAccess {
  readonly from?: { readonly several?: boolean; readonly name?: string | null } | null
  readonly to?: { readonly name?: string | null } | null
  /** How many items were chosen. */
  readonly roots?: number
  readonly lose?: Counted | null
  readonly gain?: {
    readonly admins?: number
    readonly members?: number
    readonly member_level?: string | null
    readonly at_least?: boolean
  } | null
  readonly stays?: {
    readonly people?: number
    readonly organizations?: readonly { readonly name?: string | null }[]
    readonly organizations_count?: number
    readonly published?: string | null
    readonly links?: number
    readonly container_links?: number
  } | null
}

export interface ChangePreview {
  readonly verb: string
  readonly roots: readonly ChangeItem[]
  readonly target_organization?: { readonly name?: string | null } | null
  readonly groups?: readonly ChangeGroup[]
  readonly warnings?: readonly ChangeWarning[]
  readonly questions?: readonly ChangeQuestion[]
  readonly access?: ChangeAccess | null
}

/** The chosen value of each question by its id. */
export type ChangeAnswers = Readonly<Record<string, string | null | undefined>>

/** Marks a question that the person has skipped. */
export const SKIPPED = 'skip'

export function unansweredQuestions(preview: ChangePreview, answers: ChangeAnswers): ChangeQuestion[] {
  return (preview.questions ?? []).filter(({ id }) => !answers[id])
}

export function canCommitChanges(preview: ChangePreview, answers: ChangeAnswers): boolean {
  const isRefused = (preview.warnings ?? []).some(({ severity }) => severity === 'refuse')
  return !isRefused && unansweredQuestions(preview, answers).length === 0
}

/** The answers, with the suggestion of each open question that has one. */
export function acceptSuggestions(preview: ChangePreview, answers: ChangeAnswers): ChangeAnswers {
  const suggested = unansweredQuestions(preview, answers).filter(({ suggested }) => suggested)
  return { ...answers, ...Object.fromEntries(suggested.map(({ id, suggested }) => [id, suggested])) }
}
