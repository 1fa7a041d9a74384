/*
 * Draws a button for each kind of notice; pressing one calls its function, which raises the
 * notice. The buttons come from a table, so a new sample needs only a new entry there.
 */
import { Button } from '@quendal/design-system/control-button'
import { registerFixes, showNotice } from '@quendal/design-system/notices'
import { toast } from '@quendal/kit/notify'
import { Example } from '../../example'

export const title = 'Notices'

// Runs when the module loads, before any button exists. `Way through` names this entry by the
// string `sign_in`, so the two have to change together.
registerFixes({ sign_in: { run: () => toast.success('Signed in') } })

/**
 * Resolves after 1.5 seconds and never rejects, so `Progress` goes from its loading text to its
 * success text.
 */
const upload = () => new Promise((resolve) => setTimeout(resolve, 1500))
/**
 * Seven entries, to agree with the title `7 invoices sent` in `Peek`.
 */
const invoices = ['1041', '1042', '1043', '1044', '1045', '1046', '1047'].map((text) => ({ text }))

/**
 * Outer keys become example titles and inner keys button labels. Both are React keys as well, and
 * they are drawn in the order written here.
 */
const GROUPS: Record<string, Record<string, () => unknown>> = {
  Levels: {
    Message: () => toast.message('Draft kept'),
    Success: () => toast.success('Saved'),
    Info: () => toast.info('A newer version is ready'),
    Warning: () => toast.warning('Two rows were left out', { description: 'They have no date.' }),
    Guidance: () => toast.guidance('Pick an organization first'),
    Error: () => toast.error('The file could not be read', { remedy: 'Choose another one.' }),
  },
  'With more to them': {
    Buttons: () =>
      toast.message('Project archived', {
        action: { label: 'Undo', onClick: () => toast.success('Project restored') },
        cancel: { label: 'Close', onClick: () => {} },
      }),
    Progress: () => void toast.promise(upload(), { loading: 'Uploading…', success: 'Uploaded', error: 'Not uploaded' }),
    Peek: () => toast.peek({ level: 'success', title: '7 invoices sent', subtitle: 'March', items: invoices }),
    'Raw words': () => toast.error('3 row(s) lack a due_date', { description: 'See https://docs.firma.example/dates' }),
    'Way through': () => showNotice({ tone: 'warning', title: 'You are signed out', fix: 'sign_in', key: 'session' }),
    'Dismiss all': () => toast.dismiss(),
  },
}

export default function Notices() {
  return Object.entries(GROUPS).map(([group, notices]) => (
    <Example key={group} title={group}>
      {Object.entries(notices).map(([label, show]) => (
        <Button key={label} onClick={show}>
          {label}
        </Button>
      ))}
    </Example>
  ))
}
