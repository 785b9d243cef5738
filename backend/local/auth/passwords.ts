import { randomBytes, scrypt } from 'node:crypto';
import { sameSecret } from './tokens';

export async function hashPassword(password: string, salt = randomBytes(16).toString('base64url')): Promise<string> {
  const key = await new Promise<Buffer>((resolve, reject) => {
    scrypt(password, salt, 32, (error, derived) => (error ? reject(error) : resolve(derived)));
  });
  return `scrypt:${salt}:${key.toString('base64url')}`;
}

/** Does the same work when there is no stored password, so that the time does not tell which addresses are known. */
export async function isPassword(password: string, stored: string | null): Promise<boolean> {
  return sameSecret(await hashPassword(password, stored?.split(':')[1]), stored ?? '');
}
