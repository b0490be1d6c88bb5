import { createHash, hkdfSync, randomBytes } from 'node:crypto';

// The 3072-bit group that the user pool client uses.
const N = BigInt(
  '0x' +
    'FFFFFFFFFFFFFFFFC90FDAA22168C234C4C6628B80DC1CD129024E088A67CC74020BBEA63B139B22514A08798E3404DD' +
    'EF9519B3CD3A431B302B0A6DF25F14374FE1356D6D51C245E485B576625E7EC6F44C42E9A637ED6B0BFF5CB6F406B7ED' +
    'EE386BFB5A899FA5AE9F24117C4B1FE649286651ECE45B3DC2007CB8A163BF0598DA48361C55D39A69163FA8FD24CF5F' +
    '83655D23DCA3AD961C62F356208552BB9ED529077096966D670C354E4ABC9804F1746C08CA18217C32905E462E36CE3B' +
    'E39E772C180E86039B2783A2EC07A28FB5C55DF06F4C52C9DE2BCBF6955817183995497CEA956AE515D2261898FA0510' +
    '15728E5A8AAAC42DAD33170D04507A33A85521ABDF1CBA64ECFB850458DBEF0A8AEA71575D060C7DB3970F85A6E1E4C7' +
    'ABF5AE8CDB0933D71E8C94E04A25619DCEE3D2261AD2EE6BF12FFA06D98A0864D87602733EC86A64521F2B18177B200C' +
    'BBE117577A615D6C770988C0BAD946E208E24FA074E5AB3143DB5BFCE0FD108E4B82D120A93AD2CAFFFFFFFFFFFFFFFF',
);
const g = 2n;
const k = hashNumber(N, g);

/** Enough to check a password, but not to recover it. */
export interface PasswordVerifier {
  salt: string;
  verifier: string;
}

export interface ServerChallenge {
  clientPublic: bigint;
  serverSecret: bigint;
  serverPublic: bigint;
  verifier: bigint;
}

export function makeVerifier(poolName: string, userId: string, password: string): PasswordVerifier {
  const salt = randomNumber(16);
  const identity = createHash('sha256').update(`${poolName}${userId}:${password}`).digest();
  const x = toNumber(createHash('sha256').update(bytesOf(salt)).update(identity).digest());
  return { salt: salt.toString(16), verifier: power(g, x).toString(16) };
}

/** Returns null for a client value that would make the result predictable. */
export function startChallenge(
  clientPublicHex: string,
  { verifier }: PasswordVerifier,
): ServerChallenge | null {
  if (!/^[0-9a-f]{1,800}$/i.test(clientPublicHex)) return null;
  const clientPublic = BigInt(`0x${clientPublicHex}`);
  if (clientPublic % N === 0n) return null;

  const serverSecret = randomNumber(128);
  const verifierNumber = BigInt(`0x${verifier}`);
  const serverPublic = (k * verifierNumber + power(g, serverSecret)) % N;
  return { clientPublic, serverSecret, serverPublic, verifier: verifierNumber };
}

/** Only a client with the right password can compute the same key. */
export function sessionKey(challenge: ServerChallenge): Buffer {
  const u = hashNumber(challenge.clientPublic, challenge.serverPublic);
  const shared = power(challenge.clientPublic * power(challenge.verifier, u), challenge.serverSecret);
  return Buffer.from(hkdfSync('sha256', bytesOf(shared), bytesOf(u), 'Caldera Derived Key', 16));
}

function power(base: bigint, exponent: bigint): bigint {
  let result = 1n;
  let square = base % N;
  for (let rest = exponent; rest > 0n; rest >>= 1n) {
    if (rest & 1n) result = (result * square) % N;
    square = (square * square) % N;
  }
  return result;
}

function randomNumber(bytes: number): bigint {
  return toNumber(randomBytes(bytes));
}

function toNumber(bytes: Buffer): bigint {
  return BigInt(`0x${bytes.toString('hex')}`);
}

function hashNumber(...numbers: bigint[]): bigint {
  const hash = createHash('sha256');
  for (const number of numbers) hash.update(bytesOf(number));
  return toNumber(hash.digest());
}

/** The protocol hashes these bytes. They start with a zero byte if the first bit is set. */
function bytesOf(number: bigint): Buffer {
  const hex = number.toString(16);
  const even = hex.length % 2 === 0 ? hex : `0${hex}`;
  return Buffer.from(/^[89a-f]/.test(even) ? `00${even}` : even, 'hex');
}
