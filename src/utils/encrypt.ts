const bytes = (text: string) => new TextEncoder().encode(text)

/** AES in CBC mode, as the service decrypts it: a fixed vector of zeros, and Base64 around the result. */
export async function encrypt(text: string) {
  const secret = bytes(import.meta.env.VITE_CIPHER_KEY)
  const key = await crypto.subtle.importKey('raw', secret, 'AES-CBC', false, ['encrypt'])
  const encrypted = await crypto.subtle.encrypt({ name: 'AES-CBC', iv: new Uint8Array(16) }, key, bytes(text))
  return btoa(String.fromCharCode(...new Uint8Array(encrypted)))
}
