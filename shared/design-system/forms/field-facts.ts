// What a labelled field says of the control inside it, so that a screen reader hears it with the control.
import { sharedContext } from '@quendal/kit/shared-context'
import { type AriaAttributes, use } from 'react'

interface FieldFacts {
  /** The id of the control; without one they are about every control inside. */
  readonly controlId: string | undefined
  /** The ids of the elements that describe it. */
  readonly describedBy: string | undefined
  readonly isInvalid: boolean
  readonly isRequired: boolean
}

const FieldFactsContext = sharedContext<FieldFacts | null>('@quendal/design-system/field-facts', null)

export const FieldFactsProvider = FieldFactsContext

interface ControlProps extends AriaAttributes {
  id?: string | undefined
  type?: string | undefined
  required?: boolean | undefined
}

/** The attributes that the field around a control adds to the control's own. Empty outside a field. */
function factsFor(facts: FieldFacts | null, control: ControlProps): AriaAttributes {
  // Without an id, the search of a list that hangs on the field would be taken for its control.
  const isMeant = facts?.controlId === undefined ? control.type !== 'search' : facts.controlId === control.id
  if (!facts || !isMeant) return {}
  const describedBy = [control['aria-describedby'], facts.describedBy].filter(Boolean).join(' ')
  return {
    ...(describedBy && { 'aria-describedby': describedBy }),
    ...(facts.isInvalid && { 'aria-invalid': control['aria-invalid'] ?? true }),
    // Not `required` itself: the engine would stop the form with words of its own.
    ...(facts.isRequired && !control.required && { 'aria-required': control['aria-required'] ?? true }),
  }
}

export const useFieldFacts = (control: ControlProps): AriaAttributes => factsFor(use(FieldFactsContext), control)
