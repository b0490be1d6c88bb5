/*
 * Maps English interface text for account screens to Spanish and Portuguese: signing in, creating
 * an account, verifying an email, Google sign-in, and the errors these steps can produce. It is
 * plain data with no logic, so a message is found by matching its key exactly. Most keys are the
 * English sentence itself and carry only `es` and `pt`. An `en` text appears where the key is an
 * identifier, such as `ConfirmationCodeSent`, or where the English wording differs from the key.
 * The last group is keyed by messages that originate in the sign-in service, so those keys follow
 * its wording rather than the interface's.
 */
import type { Texts } from '../../texts';

/**
 * Treat each key as an identifier: changing even its final full stop makes it a different key, and
 * a lookup with the old text no longer finds the entry. To reword the English of a service
 * message, keep the key and set `en`, as 'Network error' does. `{{email}}` must keep its spelling
 * in both translations, because the value is filled in by name. Some texts quote other labels:
 * 'User is not confirmed.' names the button as "Crear cuenta" and "Criar conta", matching 'Create
 * new account', and the account-exists message quotes the translations of 'Forgot your password?'.
 * Change such pairs together.
 */
export const texts: Texts = {
  'A password needs at least 8 characters.': {
    es: 'La contraseña necesita al menos 8 caracteres.',
    pt: 'A senha precisa de pelo menos 8 caracteres.',
  },
  'No email is sent. The code appears in the terminal where you started TVK.': {
    es: 'No se envía ningún correo: el código aparece en el terminal donde se inició TVK.',
    pt: 'Nenhum e-mail é enviado: o código aparece no terminal onde o TVK foi iniciado.',
  },
  'Welcome to TAVIK Korvel': {
    es: 'Te damos la bienvenida a TAVIK Korvel',
    pt: 'Boas-vindas ao TAVIK Korvel',
  },
  'Create events, manage race timing, and publish your races in the TAVIK Omnivo.': {
    es: 'Crea eventos, gestiona el cronometraje y publica tus carreras en TAVIK Omnivo.',
    pt: 'Crie eventos, gerencie a cronometragem e publique suas corridas no TAVIK Omnivo.',
  },
  'Verify your email': { es: 'Verifica tu correo', pt: 'Verifique seu e-mail' },
  'Enter the verification code sent to {{email}}.': {
    es: 'Introduce el código de verificación enviado a {{email}}.',
    pt: 'Digite o código de verificação enviado para {{email}}.',
  },
  'Sign in': { es: 'Iniciar sesión', pt: 'Entrar' },
  'Create new account': { es: 'Crear cuenta', pt: 'Criar conta' },
  'Create your Korvel account first': {
    es: 'Primero crea tu cuenta de Korvel',
    pt: 'Primeiro crie sua conta Korvel',
  },
  'No Korvel account was found for {{email}}. Create your account here, then continue.': {
    es: 'No se ha encontrado ninguna cuenta de Korvel para {{email}}. Crea aquí tu cuenta y continúa.',
    pt: 'Nenhuma conta Korvel foi encontrada para {{email}}. Crie sua conta aqui e continue.',
  },
  Email: { es: 'Correo', pt: 'E-mail' },
  Password: { es: 'Contraseña', pt: 'Senha' },
  'Show password': { es: 'Mostrar la contraseña', pt: 'Mostrar a senha' },
  'Hide password': { es: 'Ocultar la contraseña', pt: 'Ocultar a senha' },
  'Verification code': { es: 'Código de verificación', pt: 'Código de verificação' },
  'Email is required': { es: 'El correo es obligatorio', pt: 'O e-mail é obrigatório' },
  'Password is required': { es: 'La contraseña es obligatoria', pt: 'A senha é obrigatória' },
  'Verification code is required': {
    es: 'El código de verificación es obligatorio',
    pt: 'O código de verificação é obrigatório',
  },
  'Forgot your password?': { es: '¿Has olvidado tu contraseña?', pt: 'Esqueceu sua senha?' },
  'logging in...': { es: 'iniciando sesión...', pt: 'entrando...' },
  'Processing...': { es: 'Procesando...', pt: 'Processando...' },
  'Verify email': { es: 'Verificar correo', pt: 'Verificar e-mail' },
  'Resend code': { es: 'Reenviar código', pt: 'Reenviar código' },
  'Continue with Google': { es: 'Continuar con Google', pt: 'Continuar com o Google' },
  ConfirmationCodeSent: {
    en: 'Confirmation code sent',
    es: 'Código de confirmación enviado',
    pt: 'Código de confirmação enviado',
  },
  EmailVerificationPending: {
    en: 'Check your email for the verification code',
    es: 'Busca el código de verificación en tu correo',
    pt: 'Procure o código de verificação no seu e-mail',
  },
  EmailVerificationSuccess: {
    en: 'Email verified successfully',
    es: 'Correo verificado correctamente',
    pt: 'E-mail verificado com sucesso',
  },

  'unknown error': { es: 'error desconocido', pt: 'erro desconhecido' },
  'Sign up failed': { es: 'No se ha podido crear la cuenta', pt: 'Não foi possível criar a conta' },
  'Account already exists': { es: 'La cuenta ya existe', pt: 'A conta já existe' },
  'Email verification failed': {
    es: 'No se ha podido verificar el correo',
    pt: 'Não foi possível verificar o e-mail',
  },
  'Confirmation code could not be sent': {
    es: 'No se ha podido enviar el código de confirmación',
    pt: 'Não foi possível enviar o código de confirmação',
  },
  'Google sign-in failed': {
    es: 'No se ha podido iniciar sesión con Google',
    pt: 'Não foi possível entrar com o Google',
  },
  'This account already exists. Sign in or use Forgot your password to choose a password.': {
    es: 'Esta cuenta ya existe. Inicia sesión o usa "¿Has olvidado tu contraseña?" para elegir una.',
    pt: 'Esta conta já existe. Entre ou use "Esqueceu sua senha?" para escolher uma.',
  },
  'This account needs an identity review. Contact TAVIK support before creating another account.': {
    es: 'Esta cuenta necesita una revisión de identidad. Contacta con el soporte de TAVIK antes de crear otra cuenta.',
    pt: 'Esta conta precisa de uma revisão de identidade. Fale com o suporte da TAVIK antes de criar outra conta.',
  },
  'This account needs a sign-in step that is not supported here.': {
    es: 'Esta cuenta necesita una comprobación al iniciar sesión que aquí no es posible.',
    pt: 'Esta conta precisa de uma etapa de login que não é possível aqui.',
  },
  'Account setup failed. Please try signing in again.': {
    es: 'No se ha podido preparar la cuenta. Inicia sesión de nuevo.',
    pt: 'Não foi possível preparar a conta. Entre novamente.',
  },
  'Google could not verify ownership of this email address. Use a verified Gmail or Google Workspace account, or contact TAVIK support.':
    {
      es: 'Google no ha podido comprobar que este correo es tuyo. Usa una cuenta verificada de Gmail o Google Workspace, o contacta con el soporte de TAVIK.',
      pt: 'O Google não conseguiu confirmar que este e-mail é seu. Use uma conta verificada do Gmail ou do Google Workspace, ou fale com o suporte da TAVIK.',
    },
  'Google sign-in could not be completed. Try again or choose another account.': {
    es: 'No se ha podido completar el inicio de sesión con Google. Inténtalo de nuevo o elige otra cuenta.',
    pt: 'Não foi possível concluir o login com o Google. Tente novamente ou escolha outra conta.',
  },
  'Stop timing and disconnect local devices before switching accounts. Your local data and pending uploads are preserved.':
    {
      es: 'Detén el cronometraje y desconecta los dispositivos locales antes de cambiar de cuenta. Tus datos locales y las subidas pendientes se conservan.',
      pt: 'Pare a cronometragem e desconecte os dispositivos locais antes de trocar de conta. Seus dados locais e os envios pendentes são preservados.',
    },
  'Your account could not be opened safely. Your local data and pending uploads are preserved. Try signing in again.':
    {
      es: 'No se ha podido abrir tu cuenta de forma segura. Tus datos locales y las subidas pendientes se conservan. Inicia sesión de nuevo.',
      pt: 'Não foi possível abrir sua conta com segurança. Seus dados locais e os envios pendentes são preservados. Entre novamente.',
    },
  'Your account could not be loaded. Check your connection and try signing in again.': {
    es: 'No se ha podido cargar tu cuenta. Comprueba la conexión e inicia sesión de nuevo.',
    pt: 'Não foi possível carregar sua conta. Verifique a conexão e entre novamente.',
  },
  'Google sign-in is not configured for this build.': {
    es: 'El inicio de sesión con Google no está configurado en esta versión.',
    pt: 'O login com o Google não está configurado nesta versão.',
  },
  'Google sign-in is not configured for this address.': {
    es: 'El inicio de sesión con Google no está configurado para esta dirección.',
    pt: 'O login com o Google não está configurado para este endereço.',
  },
  'Google sign-in is not available on macOS.': {
    es: 'El inicio de sesión con Google no está disponible en macOS.',
    pt: 'O login com o Google não está disponível no macOS.',
  },
  'Google sign-in is not available at this address. Use the configured web app.': {
    es: 'El inicio de sesión con Google no está disponible en esta dirección. Usa la aplicación web configurada.',
    pt: 'O login com o Google não está disponível neste endereço. Use o aplicativo web configurado.',
  },
  'Google sign-in in local development is available in the packaged app or the local web app.': {
    es: 'En desarrollo local, el inicio de sesión con Google está disponible en la aplicación empaquetada o en la aplicación web local.',
    pt: 'No desenvolvimento local, o login com o Google está disponível no aplicativo empacotado ou no aplicativo web local.',
  },
  'Google sign-in could not be enabled in this app. Close and reopen the app, then try again.': {
    es: 'No se ha podido activar el inicio de sesión con Google. Cierra la aplicación, ábrela de nuevo e inténtalo otra vez.',
    pt: 'Não foi possível ativar o login com o Google. Feche o aplicativo, abra-o de novo e tente outra vez.',
  },

  // Error messages from the sign-in service.
  'Incorrect username or password.': {
    es: 'Usuario o contraseña incorrectos.',
    pt: 'Usuário ou senha incorretos.',
  },
  'User does not exist.': { es: 'El usuario no existe.', pt: 'O usuário não existe.' },
  'User is not confirmed.': {
    en: 'This email is not verified yet. Choose "Create new account" with the same email to get a new code.',
    es: 'Este correo aún no está verificado. Elige "Crear cuenta" con el mismo correo para recibir un código nuevo.',
    pt: 'Este e-mail ainda não foi verificado. Escolha "Criar conta" com o mesmo e-mail para receber um novo código.',
  },
  'Invalid email address format.': {
    es: 'Esto no es una dirección de correo.',
    pt: 'Isto não é um endereço de e-mail.',
  },
  'Password did not conform with policy: Password not long enough': {
    es: 'La contraseña es demasiado corta.',
    pt: 'A senha é curta demais.',
  },
  'Invalid verification code provided, please try again.': {
    es: 'El código de verificación no es válido. Inténtalo de nuevo.',
    pt: 'O código de verificação não é válido. Tente novamente.',
  },
  'Invalid code provided, please request a code again.': {
    es: 'El código ya no es válido. Pide uno nuevo.',
    pt: 'O código não é mais válido. Peça um novo.',
  },
  'Network error': {
    en: 'The sign-in service is not responding. Check your connection and try again.',
    es: 'El servicio de inicio de sesión no responde. Comprueba la conexión e inténtalo de nuevo.',
    pt: 'O serviço de login não responde. Verifique a conexão e tente novamente.',
  },
};
