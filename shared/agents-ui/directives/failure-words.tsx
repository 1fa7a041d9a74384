import type { DirectiveClass } from '@quendal/content-ir/directives'
import { Button } from '@quendal/design-system/control-button'
import { useId, useState } from 'react'
import { type FailureExplanation, type FailureFacts, useDirectives } from './host'
import { fromHost } from './host-calls'
import { ScrolledText } from './scrolled-text'

const VERBS: Partial<Record<DirectiveClass, string>> = { create: 'created', update: 'updated', delete: 'deleted' }

/** What went wrong, and what to do next. */
export function failureWords({ directiveClass, nounLabel, failed, total = 0 }: FailureFacts): FailureExplanation {
  const verb = VERBS[directiveClass] ?? 'applied'
  if (failed && total > 1) {
    return { what: `${failed} of ${total} weren't ${verb}.`, next: 'Retry to try those again.' }
  }
  const noun = nounLabel.trim().toLowerCase() || 'item'
  return { what: `The ${noun} wasn't ${verb}.`, next: 'Try again in a moment.' }
}

interface FailureWordsProps extends FailureFacts {
  /** What the service said, to be read on request. */
  said: string | null
}

export function FailureWords({ said, ...failure }: FailureWordsProps) {
  const { explainFailure } = useDirectives()
  const { what, next, details } = fromHost('explainFailure', explainFailure, failure) ?? failureWords(failure)
  const [isOpen, setOpen] = useState(false)
  const id = useId()
  return (
    <span className="wrap-anywhere min-w-0" data-apply-failure="">
      <span>{`${what} ${next}`}</span>
      {said?.trim() && (
        <>
          {' '}
          <Button
            variant="link"
            placement="inline"
            aria-expanded={isOpen}
            aria-controls={isOpen ? id : undefined}
            onClick={() => setOpen(!isOpen)}
          >
            {isOpen ? 'Hide details' : 'Details'}
          </Button>
          {isOpen && <ScrolledText id={id} text={details?.trim() || said.trim()} height="mt-1 max-h-40" />}
        </>
      )}
    </span>
  )
}
