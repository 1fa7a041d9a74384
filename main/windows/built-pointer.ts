import type { Opened } from '../answers'
import type { BuiltChat } from '../chat'
import { parseAddress } from '../places'

/** What the built form is handed to draw an app. */
export interface BuiltPointer {
  readonly app: string
  readonly applet?: string
  /** `start` is the path and query of the company's start page. */
  readonly company?: { readonly slug: string; readonly start: string }
  /** Absent while the app's chat is off. */
  readonly chat?: BuiltChat
  /** The company's id. */
  readonly organization?: string
}

export function builtPointerFor(app: string, answer: Opened | null | undefined): BuiltPointer {
  if (!answer) return { app }
  const { applet, companySlug, companyId, start, chat } = answer
  return {
    app,
    ...(applet && { applet }),
    ...(companySlug && start && { company: { slug: companySlug, start: startPath(start) } }),
    ...(chat?.on && {
      chat: {
        ...(chat.assistant ? { assistant: chat.assistant } : {}),
        ...(chat.sharedWithCompany && { sharedWithCompany: true }),
        companyId: companyId ?? null,
      },
    }),
    ...(companyId && { organization: companyId }),
  }
}

export function startPath(start: string): string {
  const url = parseAddress(start)
  return url ? url.pathname + url.search : '/'
}
