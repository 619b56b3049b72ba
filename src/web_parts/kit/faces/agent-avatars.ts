/** The portraits of agents without a picture of their own, in `renderer/public`. */
export const AGENT_AVATAR_PATHS = [
  './agent-avatars/model-1.png',
  './agent-avatars/model-2.png',
  './agent-avatars/model-3.png',
  './agent-avatars/model-4.png',
] as const

type AgentIdentity = { readonly [Key in 'customAvatarUrl' | 'id' | 'slug' | 'name']?: string | null }

/** The agent's own picture, or the same portrait that the web app gives it. */
export function getAgentAvatarSrc({ customAvatarUrl, id, slug, name }: AgentIdentity): string {
  if (customAvatarUrl) return customAvatarUrl
  const position = hashString(id || slug || name || '') % AGENT_AVATAR_PATHS.length
  return AGENT_AVATAR_PATHS[position] ?? AGENT_AVATAR_PATHS[0]
}

/** The web app asks its image service for a small copy of a portrait. Ours are small files already. */
export function smallAgentAvatarImgProps(src: string) {
  return { src }
}

function hashString(text: string): number {
  let hash = 0
  for (let at = 0; at < text.length; at++) hash = (hash * 31 + text.charCodeAt(at)) >>> 0
  return hash
}
