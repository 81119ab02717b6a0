import type { ComponentType, ReactNode } from 'react'

interface ProviderStackProps {
  /** The first one is the outermost. */
  providers: readonly ComponentType<{ children: ReactNode }>[]
  children: ReactNode
}

export function ProviderStack({ providers, children }: ProviderStackProps): ReactNode {
  const [Provider, ...rest] = providers
  if (!Provider) return children
  return (
    <Provider>
      <ProviderStack providers={rest}>{children}</ProviderStack>
    </Provider>
  )
}
