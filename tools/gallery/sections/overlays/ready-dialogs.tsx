/*
 * Puts ready-made dialogs behind one row of buttons. A single state value names the open dialog,
 * so at most one is open at a time, and undefined means that none is. Pressing a button stores its
 * name, each dialog compares the state with its own name, and close clears it. There are eight
 * buttons for seven components, because Rename and Note both use TextInputDialog.
 */
import {
  AuthGateDialog,
  ClipboardFallbackDialog,
  EmailInputDialog,
  SandboxGateDialog,
  ScopeMismatchDialog,
  TextInputDialog,
  ValuePromptsDialog,
} from '@quendal/design-system/app-dialogs'
import { Button } from '@quendal/design-system/control-button'
import { useState } from 'react'
import { Example } from '../../example'

export const title = 'Ready dialogs'

/**
 * Each name is a button's label, its React key and a possible state value. With as const they form
 * a union type, so comparing open with a misspelled name does not compile.
 */
const DIALOGS = ['Sign in', 'Copy', 'Email', 'Sandbox', 'Scope', 'Rename', 'Note', 'Prompts'] as const

/**
 * The two fields differ on purpose: client is required and has no default, while terms starts with
 * 30 days.
 */
const REQUEST = {
  title: 'Fill in the offer',
  fields: [
    { name: 'client', prompt: 'Who is it for?', required: true },
    { name: 'terms', prompt: 'Terms', defaultValue: '30 days' },
  ],
}

/**
 * Stands in for a request: it resolves after 800 ms and never rejects, which leaves time to see a
 * dialog in its waiting state.
 */
const work = () => new Promise((resolve) => setTimeout(resolve, 800))

export default function ReadyDialogs() {
  const [open, setOpen] = useState<(typeof DIALOGS)[number]>()
  // Takes no argument, so it can serve as onClose, onOpenChange, onChoose and onSettle alike.
  // Whatever value a dialog passes is ignored, and the dialog closes.
  const close = () => setOpen(undefined)
  // A returned string is the reason for a refusal, and the dialog stays open because close is not
  // called. "Garden log", which is also the default value, is refused after 800 ms; another name
  // closes the dialog and returns undefined.
  async function rename(name: string) {
    await work()
    return name === 'Garden log' ? 'An app of this name exists already.' : close()
  }
  return (
    <Example title="Seven dialogs from one chunk" note='Renaming to "Garden log" is refused.'>
      {DIALOGS.map((name) => (
        <Button key={name} onClick={() => setOpen(name)}>
          {name}
        </Button>
      ))}
      <AuthGateDialog
        isOpen={open === 'Sign in'}
        onClose={close}
        featureName="Sharing"
        signInHref="#in"
        signUpHref="#up"
        onNavigate={close}
      />
      <ClipboardFallbackDialog open={open === 'Copy'} onOpenChange={close} url="https://example.com/s/7d1f0c52" />
      <EmailInputDialog isOpen={open === 'Email'} onClose={close} onSubmit={work} />
      <SandboxGateDialog open={open === 'Sandbox'} onChoose={close}>
        <p className="p-3">The host's panel for its sandboxes stands here.</p>
      </SandboxGateDialog>
      <ScopeMismatchDialog
        open={open === 'Scope'}
        current={[
          { id: '1', typeLabel: 'Client', name: 'Northwind' },
          { id: '2', typeLabel: 'Project', name: 'Spring release' },
        ]}
        chat={[]}
        renderScope={({ name }) => <span className="truncate">{name}</span>}
        onChoose={close}
      />
      <TextInputDialog
        open={open === 'Rename'}
        onOpenChange={close}
        title="Rename the app"
        label="Name"
        defaultValue="Garden log"
        needs="An app needs a name."
        confirmLabel="Rename"
        onConfirm={rename}
      />
      <TextInputDialog
        open={open === 'Note'}
        onOpenChange={close}
        title="Add a note"
        description="Everyone in the project can read it."
        multiline
        leadingField={{ label: 'Heading' }}
        placeholder="What happened?"
        onConfirm={close}
      />
      <ValuePromptsDialog open={open === 'Prompts'} request={REQUEST} onSettle={close} />
    </Example>
  )
}
