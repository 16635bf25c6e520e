const bytes = (text: string) => new TextEncoder().encode(text)

/** Encrypts a text as the service expects it: AES-CBC with an initialization vector of zeros, in Base64. */
export async function encrypt(text: string) {
  const secret = bytes(import.meta.env.VITE_CIPHER_KEY)
  const key = await crypto.subtle.importKey('raw', secret, 'AES-CBC', false, ['encrypt'])
  const encrypted = await crypto.subtle.encrypt({ name: 'AES-CBC', iv: new Uint8Array(16) }, key, bytes(text))
  return btoa(String.fromCharCode(...new Uint8Array(encrypted)))
}
