import type { ReactNode } from 'react'

interface RefusalBeneathProps {
  /** The field, which names this refusal's id among what describes it. */
  readonly children: ReactNode
  readonly id: string
  readonly refusal: string | null | undefined
}

/** Says beneath a field why it does not take a text. The form may be sent much later. */
export const RefusalBeneath = ({ children, id, refusal }: RefusalBeneathProps) => (
  <div className="flex w-full min-w-0 flex-col gap-1">
    {children}
    {refusal && (
      <span id={id} role="alert" className="wrap-anywhere text-destructive-ink text-footnote">
        {refusal}
      </span>
    )}
  </div>
)
