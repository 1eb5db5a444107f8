/** Gives each row, control or other object a thing of its own, for as long as the object lives. */
export function onePer<K extends object, V>(make: (owner: K) => V): (owner: K) => V {
  const all = new WeakMap<K, V>();
  return (owner) => {
    const own = all.get(owner) ?? make(owner);
    all.set(owner, own);
    return own;
  };
}
