/** Sets the entry, and forgets the one that was set longest ago once there are more than `limit`. */
export function keepNewest<Key, Value>(map: Map<Key, Value>, key: Key, value: Value, limit: number): void {
  map.delete(key)
  map.set(key, value)
  const [oldest] = map.keys()
  if (oldest !== undefined && map.size > limit) map.delete(oldest)
}
