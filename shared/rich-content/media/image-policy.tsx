import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

/** Who wrote the text whose pictures are drawn. */
export type ImagePolicy = 'self' | 'other' | 'ai'

const ImagePolicyContext = sharedContext<ImagePolicy | undefined>('@quendal/rich-content/image-policy', undefined)

/** Without a word on it, somebody else wrote the text. */
export const useImagePolicy = (): ImagePolicy => use(ImagePolicyContext) ?? 'other'

/** Sets the policy for what is inside; left out or "inherit", the one around holds. */
export function withImagePolicy(policy: ImagePolicy | 'inherit' | undefined, children: ReactNode): ReactNode {
  return policy && policy !== 'inherit' ? <ImagePolicyContext value={policy}>{children}</ImagePolicyContext> : children
}
