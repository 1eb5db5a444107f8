/** Makes one value per object, such as a row, and keeps it for as long as the object exists. */
export function onePer<K extends object, V>(make: (owner: K) => V): (owner: K) => V {
  const all = new WeakMap<K, V>();
  return (owner) => {
    const own = all.get(owner) ?? make(owner);
    all.set(owner, own);
    return own;
  };
}
