/** An action that people and applets can have the platform's server carry out. */
export interface DemoAction {
  /** Without one of these it is refused. */
  readonly needs: readonly { readonly name: string; readonly label: string; readonly type: string }[]
  /** `later`: the answer comes when it is asked for again. `approval`: somebody has to agree. `page`: the page does it. */
  readonly ends: 'now' | 'later' | 'approval' | 'page'
  readonly says: string
}

export const DEMO_ACTIONS: Readonly<Record<string, DemoAction>> = {
  'message.send': {
    needs: [
      { name: 'to', label: 'To', type: 'text' },
      { name: 'text', label: 'Message', type: 'text' },
    ],
    ends: 'now',
    says: 'Your message is on its way.',
  },
  'report.write': {
    needs: [{ name: 'topic', label: 'Topic', type: 'text' }],
    ends: 'later',
    says: 'Your report is being written.',
  },
  'person.invite': { needs: [{ name: 'email', label: 'Email', type: 'email' }], ends: 'approval', says: '' },
  'page.open': { needs: [{ name: 'path', label: 'Path', type: 'text' }], ends: 'page', says: '' },
}
