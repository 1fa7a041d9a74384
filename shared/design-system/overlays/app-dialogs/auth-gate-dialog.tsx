import { Button } from '@quendal/design-system/button'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { EnterIcon15, LockClosedIcon15, PersonIcon15 } from '@quendal/icons/icons-15'
import { useEffect } from 'react'
import { warnStandInOnce } from '../../base/host-fallback'
import { DialogFrame } from './dialog-frame'

export interface AuthGateDialogProps {
  isOpen: boolean
  onClose(): void
  featureName?: string
  featureDescription?: string
  signInHref?: string
  signUpHref?: string
  /** Called with the address in the place of a page load. */
  onNavigate?(href: string): void
}

/** Says that a feature needs an account, and leads to signing in or up. */
export function AuthGateDialog(props: AuthGateDialogProps) {
  const {
    isOpen,
    onClose,
    featureName = 'this feature',
    featureDescription,
    onNavigate = (href) => window.location.assign(href),
  } = props
  const [signIn, signUp] = [safeHref(props.signInHref), safeHref(props.signUpHref)]

  useEffect(() => {
    if (!isOpen || (signIn && signUp)) return
    warnStandInOnce(
      'auth-gate-destinations',
      "AuthGateDialog opened without signInHref/signUpHref — using /login and /sign-up. Pass the host's sign-in destinations so people return to the page they left.",
    )
  }, [isOpen, signIn, signUp])

  return (
    <DialogFrame
      size="sm"
      open={isOpen}
      onCloseRequest={onClose}
      title="Sign in required"
      description={`${featureName} requires an account`}
    >
      <div className="flex flex-col items-center gap-4 py-2 text-center">
        <span className="grid size-16 place-items-center rounded-full bg-primary/10 text-primary-ink">
          <LockClosedIcon15 aria-hidden className="size-7" />
        </span>
        <p className="wrap-anywhere max-w-xs text-muted-foreground">
          {featureDescription ||
            `Sign in to use ${featureName}. Your current work will be right here when you get back.`}
        </p>
      </div>
      <div className="flex flex-col gap-2">
        <Button type="button" variant="primary" onClick={() => onNavigate(signIn || '/login')}>
          <EnterIcon15 aria-hidden />
          Sign In
        </Button>
        <Button type="button" variant="outline" onClick={() => onNavigate(signUp || '/sign-up')}>
          <PersonIcon15 aria-hidden />
          Create Free Account
        </Button>
      </div>
    </DialogFrame>
  )
}
