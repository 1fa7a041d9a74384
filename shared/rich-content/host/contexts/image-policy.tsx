import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

/** Who wrote the text whose pictures are drawn. */
export type ImagePolicy = 'self' | 'other' | 'ai'

const ImagePolicyContext = sharedContext<ImagePolicy | undefined>('@quendal/rich-content/image-policy', undefined)

/** Unless something around says who wrote the text, it counts as somebody else's. */
export const useImagePolicy = (): ImagePolicy => use(ImagePolicyContext) ?? 'other'

/** Sets the policy for what is inside; left out or "inherit", the one around holds. */
export function withImagePolicy(policy: ImagePolicy | 'inherit' | undefined, children: ReactNode): ReactNode {
  return policy && policy !== 'inherit' ? <ImagePolicyContext value={policy}>{children}</ImagePolicyContext> : children
}

const TrustedImagesContext = sharedContext('@quendal/rich-content/trusted-images', false)

/** Whether foreign pictures are shown unasked, whoever wrote the text. */
export const useTrustedImages = (): boolean => use(TrustedImagesContext)

/** Trusts the pictures inside. What is trusted further out stays so. */
export function TrustedImagesProvider({ value, children }: { value: boolean; children?: ReactNode }) {
  return value ? <TrustedImagesContext value>{children}</TrustedImagesContext> : children
}
