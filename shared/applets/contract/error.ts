import { messageOf } from '@quendal/kit/message-of'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'

/** Why something that an applet asked for did not happen. */
export interface AppletError {
  /** One word, such as `not_found`. */
  readonly code: string
  /** The words to show to people. */
  readonly message: string
  /** The same request may succeed later. */
  readonly retryable: boolean
  /** For engineers. */
  readonly diagnostic?: string
}

export interface AppletRefusal {
  readonly ok: false
  readonly error: AppletError
}

/** What applets get from their host. Nothing that they ask for throws. */
export type AppletResult<Data = unknown> = { readonly ok: true; readonly data: Data } | AppletRefusal

/** An error that nobody waits for, with the step in which it came up. */
export interface AppletReport extends AppletError {
  readonly where: string
}

export const appletRefusal = (
  code: string,
  message: string,
  { retryable = false, diagnostic }: Partial<Pick<AppletError, 'retryable' | 'diagnostic'>> = {},
): AppletRefusal => ({
  ok: false,
  error: { code, message, retryable, ...(diagnostic !== undefined && { diagnostic }) },
})

/** Whatever was thrown or refused as an error for applets. The code counts where the value has none of its own. */
export function toAppletError(value: unknown, fallbackCode = 'internal'): AppletError {
  const [code, message, diagnostic] = ['code', 'message', 'diagnostic'].map((name) => fieldOf(value, name))
  if (typeof code !== 'string' || typeof message !== 'string') {
    return { code: fallbackCode, message: textFieldOf(value, 'message') || messageOf(value), retryable: false }
  }
  return {
    code,
    message,
    retryable: fieldOf(value, 'retryable') === true,
    ...(typeof diagnostic === 'string' && { diagnostic }),
  }
}
