import { fieldOf } from '@quendal/kit/unknown-value'

/** The text that went along with a message was not saved with it. */
export class ContextTextNotKept extends Error {
  override readonly name = 'ContextTextNotKept'
  readonly notKept = true

  constructor(message = 'Not kept for this message') {
    super(message)
  }
}

/** Also for one that another copy of this module has thrown. */
export const isContextTextNotKept = (failure: unknown): boolean => fieldOf(failure, 'notKept') === true
