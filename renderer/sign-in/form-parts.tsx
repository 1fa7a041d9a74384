import type { Refusal } from '@quendal/bridges/contract'
import type { ReactNode } from 'react'
import { ErrorLine } from '../error-line'
import { KitButton, type KitButtonProps } from '../pieces/button'
import { KitInput, type KitInputProps } from '../pieces/fields'

const ERROR_ID = 'sign-in-error'

/** A field whose placeholder serves as its label. While it is wrong, the error line says why. */
export function SignInField({ label, ...props }: KitInputProps & { label: string }) {
  const reason = props.invalid ? ERROR_ID : undefined
  return (
    <KitInput
      size="xl"
      placeholder={label}
      aria-label={label}
      aria-describedby={reason}
      spellCheck={false}
      {...props}
    />
  )
}

export function EmailField(props: KitInputProps) {
  return <SignInField id="email" type="email" label="Email" autoComplete="username" autoFocus {...props} />
}

/** As it is sent. A Turkish keyboard writes the capital "i" with a dot, which no address has. */
export const typedAddress = (text: string): string => text.trim().replaceAll('İ', 'I')

const CODE_LENGTH = 6

export const isWholeCode = (code: string) => code.length === CODE_LENGTH

export function CodeField({ onText, ...props }: KitInputProps) {
  const keepDigits = (text: string) => onText?.(text.replace(/\D/g, '').slice(0, CODE_LENGTH))
  return (
    // No `maxLength`: the engine would cut a pasted "123 456" before its blank is taken out.
    <SignInField
      id="code"
      label="Code"
      inputMode="numeric"
      autoComplete="one-time-code"
      autoFocus
      className="text-center indent-[0.4em] text-title-3 tabular-nums tracking-[0.4em] placeholder-shown:indent-0 placeholder-shown:font-normal placeholder-shown:text-[0.9375rem] placeholder-shown:tracking-normal"
      onText={keepDigits}
      {...props}
    />
  )
}

/**
 * Why a sign-in failed. It takes its room even while it is empty, so that the button under it stays where it was
 * pressed. `wayOn` is a link that leads out of the failure.
 */
export function SignInErrorLine({ error, wayOn }: { error: Refusal; wayOn?: ReactNode }) {
  return (
    <div className="-my-1 flex min-h-4.5 flex-wrap items-center justify-center">
      <ErrorLine id={ERROR_ID} data-sign-in-error="">
        {error}
      </ErrorLine>
      {wayOn}
    </div>
  )
}

export function SubmitButton({ ready, ...props }: KitButtonProps & { ready: boolean }) {
  return (
    <KitButton
      type="submit"
      variant="primary"
      size="xl"
      data-ready={ready ? '' : undefined}
      aria-disabled={props.busy || undefined}
      {...props}
    />
  )
}

export function SmallLink(props: KitButtonProps) {
  return <KitButton variant="link" size="sm" {...props} />
}
