/**
 * Holds the words of the privacy page, one set for each language, and the shape that each set must
 * have. The page picks a set by its key, so the keys have to be valid language tags: they are
 * compared with what browsers ask for and written into the page's `lang` attribute. Their order
 * matters where two are written alike: "pt" stands before "pt-BR" and thus also answers "pt-PT".
 * "en" has to remain, since it is the fallback. Each language lists the same four cases in the
 * same order, which the type doesn't enforce, so a change to one belongs in all of them.
 */
export interface PolicyText {
  /**
   * Used twice, as the page's main heading and in the browser's title, where the product's name is
   * added after a dash. It therefore shouldn't contain that name itself, nor any markup, which a
   * title element would show as plain characters.
   */
  title: string;
  /**
   * Stands directly below the title, centered and with its lines balanced by the style sheet, so
   * it is kept to a single short sentence. The sections that follow give the details, including
   * the cases in which text does leave the device.
   */
  promise: string;
  /** What never leaves the device, below its heading. */
  stays: [heading: string, text: string];
  /** The same for what may leave it, one case a text. */
  leaves: [heading: string, ...cases: string[]];
  /** What anybody learns who is asked for something. */
  note: string;
}

/** In every language of the application, by its tag. */
export const texts: ReadonlyMap<string, PolicyText> = new Map([
  [
    "en",
    {
      title: "Privacy Policy",
      promise: "What you read and write in Paperlon is yours alone.",
      stays: [
        "What stays on this device",
        "Your documents, signatures and settings, and the list of what you opened. There is no account, and nobody counts or watches what you do.",
      ],
      leaves: [
        "What may leave it, and when",
        "When the AI assistant summarizes or translates pages that you chose, their text goes to the service that was set up for it. Without such a service, nothing is sent.",
        "Paperlon downloads parts of itself when it is first started or updated, and when you first open a Word, Excel or PowerPoint file. Your files are not sent along.",
        "If a web address was set up for Paperlon’s configuration, it is read there at every start. Nothing about you or your documents is sent.",
        "What you share or e-mail goes where you send it.",
      ],
      note: "Like any website, the servers that are asked see the internet address of your connection.",
    },
  ],
  [
    "ar",
    {
      title: "سياسة الخصوصية",
      promise: "ما تقرؤه وتكتبه في Paperlon ملكك وحدك.",
      stays: [
        "ما يبقى على هذا الجهاز",
        "مستنداتك وتوقيعاتك وإعداداتك وقائمة ما فتحته. لا حاجة إلى حساب، ولا أحد يحصي ما تفعله أو يراقبه.",
      ],
      leaves: [
        "ما قد يخرج منه، ومتى",
        "عندما يلخّص المساعد الذكي صفحات اخترتها أو يترجمها، يُرسَل نصها إلى الخدمة التي أُعِدّت لذلك. ومن دون هذه الخدمة لا يُرسَل شيء.",
        "يُنزّل Paperlon أجزاءً منه عند تشغيله لأول مرة أو تحديثه، وعندما تفتح أول ملف Word أو Excel أو PowerPoint. ولا تُرسَل ملفاتك معها.",
        "إذا حُدِّد عنوان ويب لتهيئة Paperlon، فإنها تُقرأ منه عند كل تشغيل. ولا يُرسَل أي شيء عنك أو عن مستنداتك.",
        "ما تشاركه أو ترسله بالبريد الإلكتروني يصل إلى من ترسله إليه.",
      ],
      note: "كما هو الحال مع أي موقع ويب، ترى الخوادم التي يُطلب منها شيء عنوان الإنترنت الخاص باتصالك.",
    },
  ],
  [
    "bn",
    {
      title: "গোপনীয়তা নীতি",
      promise: "Paperlon-এ আপনি যা পড়েন ও লেখেন, তা শুধু আপনারই।",
      stays: [
        "যা এই ডিভাইসেই থাকে",
        "আপনার ডকুমেন্ট, স্বাক্ষর ও সেটিংস, আর আপনি কী কী খুলেছেন তার তালিকা। কোনো অ্যাকাউন্ট লাগে না, আর আপনি কী করেন তা কেউ গোনে না বা দেখে না।",
      ],
      leaves: [
        "যা বাইরে যেতে পারে, আর কখন",
        "AI অ্যাসিস্ট্যান্ট যখন আপনার বেছে নেওয়া পৃষ্ঠার সারাংশ বা অনুবাদ করে, তখন সেগুলোর লেখা এর জন্য সেট করা পরিষেবায় যায়। এমন পরিষেবা না থাকলে কিছুই পাঠানো হয় না।",
        "প্রথমবার চালু বা আপডেট করার সময় এবং প্রথমবার কোনো Word, Excel বা PowerPoint ফাইল খোলার সময় Paperlon নিজের কিছু অংশ ডাউনলোড করে। সঙ্গে আপনার ফাইল পাঠানো হয় না।",
        "Paperlon-এর কনফিগারেশনের জন্য কোনো ওয়েব ঠিকানা সেট করা থাকলে প্রতিবার চালুর সময় সেখান থেকে তা পড়া হয়। আপনার বা আপনার ডকুমেন্টের কোনো তথ্য পাঠানো হয় না।",
        "আপনি যা শেয়ার বা ইমেল করেন, তা আপনি যেখানে পাঠান সেখানেই যায়।",
      ],
      note: "যেকোনো ওয়েবসাইটের মতোই, যেসব সার্ভারের কাছে কিছু চাওয়া হয় তারা আপনার সংযোগের ইন্টারনেট ঠিকানা দেখতে পায়।",
    },
  ],
  [
    "de",
    {
      title: "Datenschutzerklärung",
      promise: "Was du in Paperlon liest und schreibst, gehört dir allein.",
      stays: [
        "Was auf diesem Gerät bleibt",
        "Deine Dokumente, Unterschriften und Einstellungen und die Liste dessen, was du geöffnet hast. Du brauchst kein Konto, und niemand zählt oder beobachtet, was du tust.",
      ],
      leaves: [
        "Was es verlassen kann, und wann",
        "Wenn der KI-Assistent Seiten zusammenfasst oder übersetzt, die du ausgewählt hast, geht ihr Text an den Dienst, der dafür eingerichtet wurde. Ohne einen solchen Dienst wird nichts gesendet.",
        "Paperlon lädt Teile von sich herunter, wenn es zum ersten Mal gestartet oder aktualisiert wird und wenn du zum ersten Mal eine Word-, Excel- oder PowerPoint-Datei öffnest. Deine Dateien werden dabei nicht gesendet.",
        "Wurde für die Konfiguration von Paperlon eine Webadresse eingerichtet, wird sie bei jedem Start von dort gelesen. Über dich und deine Dokumente wird dabei nichts gesendet.",
        "Was du teilst oder per E-Mail verschickst, geht dorthin, wohin du es schickst.",
      ],
      note: "Wie bei jeder Website sehen die Server, die dabei gefragt werden, die Internetadresse deines Anschlusses.",
    },
  ],
  [
    "es",
    {
      title: "Política de privacidad",
      promise: "Lo que lees y escribes en Paperlon es solo tuyo.",
      stays: [
        "Lo que se queda en este dispositivo",
        "Tus documentos, firmas y ajustes, y la lista de lo que has abierto. No necesitas ninguna cuenta, y nadie cuenta ni observa lo que haces.",
      ],
      leaves: [
        "Lo que puede salir de él, y cuándo",
        "Cuando el asistente de IA resume o traduce páginas que has elegido, su texto se envía al servicio que se haya configurado para ello. Sin ese servicio, no se envía nada.",
        "Paperlon descarga partes de sí mismo cuando se inicia por primera vez o se actualiza, y cuando abres por primera vez un archivo de Word, Excel o PowerPoint. Tus archivos no se envían.",
        "Si se ha indicado una dirección web para la configuración de Paperlon, se lee allí en cada inicio. No se envía nada sobre ti ni sobre tus documentos.",
        "Lo que compartes o envías por correo llega a donde tú lo envías.",
      ],
      note: "Como cualquier sitio web, los servidores consultados ven la dirección de Internet de tu conexión.",
    },
  ],
  [
    "fr",
    {
      title: "Règles de confidentialité",
      promise: "Ce que vous lisez et écrivez dans Paperlon n’appartient qu’à vous.",
      stays: [
        "Ce qui reste sur cet appareil",
        "Vos documents, vos signatures et vos paramètres, ainsi que la liste de ce que vous avez ouvert. Aucun compte n’est nécessaire, et personne ne compte ni n’observe ce que vous faites.",
      ],
      leaves: [
        "Ce qui peut en sortir, et quand",
        "Lorsque l’assistant IA résume ou traduit des pages que vous avez choisies, leur texte est envoyé au service configuré à cet effet. Sans un tel service, rien n’est envoyé.",
        "Paperlon télécharge des parties de lui-même lors de son premier lancement ou d’une mise à jour, et lorsque vous ouvrez pour la première fois un fichier Word, Excel ou PowerPoint. Vos fichiers ne sont pas envoyés.",
        "Si une adresse web a été indiquée pour la configuration de Paperlon, elle y est lue à chaque lancement. Rien n’est envoyé sur vous ni sur vos documents.",
        "Ce que vous partagez ou envoyez par e-mail va là où vous l’envoyez.",
      ],
      note: "Comme pour tout site web, les serveurs contactés voient l’adresse Internet de votre connexion.",
    },
  ],
  [
    "hi",
    {
      title: "निजता नीति",
      promise: "Paperlon में आप जो पढ़ते और लिखते हैं, वह सिर्फ़ आपका है।",
      stays: [
        "इस डिवाइस पर क्या रहता है",
        "आपके दस्तावेज़, हस्ताक्षर और सेटिंग, और आपने जो खोला उसकी सूची। किसी खाते की ज़रूरत नहीं है, और आप जो करते हैं उसे कोई गिनता या देखता नहीं है।",
      ],
      leaves: [
        "इससे बाहर क्या और कब जा सकता है",
        "जब AI असिस्टेंट आपके चुने हुए पेजों का सारांश या अनुवाद बनाता है, तो उनका टेक्स्ट उस सेवा को जाता है जो इसके लिए सेट की गई है। ऐसी सेवा के बिना कुछ भी नहीं भेजा जाता।",
        "पहली बार शुरू होने या अपडेट होने पर, और आपके पहली बार कोई Word, Excel या PowerPoint फ़ाइल खोलने पर, Paperlon अपने कुछ हिस्से डाउनलोड करता है। इसके साथ आपकी फ़ाइलें नहीं भेजी जातीं।",
        "अगर Paperlon के कॉन्फ़िगरेशन के लिए कोई वेब पता सेट किया गया है, तो हर बार शुरू होने पर उसे वहां से पढ़ा जाता है। आपके या आपके दस्तावेज़ों के बारे में कुछ नहीं भेजा जाता।",
        "आप जो शेयर या ईमेल करते हैं, वह वहीं जाता है जहां आप भेजते हैं।",
      ],
      note: "किसी भी वेबसाइट की तरह, जिन सर्वर से कुछ मांगा जाता है उन्हें आपके कनेक्शन का इंटरनेट पता दिखता है।",
    },
  ],
  [
    "id",
    {
      title: "Kebijakan Privasi",
      promise: "Yang Anda baca dan tulis di Paperlon hanya milik Anda.",
      stays: [
        "Yang tetap di perangkat ini",
        "Dokumen, tanda tangan, dan setelan Anda, serta daftar yang pernah Anda buka. Tidak perlu akun, dan tidak ada yang menghitung atau mengawasi apa yang Anda lakukan.",
      ],
      leaves: [
        "Yang mungkin keluar, dan kapan",
        "Saat Asisten AI meringkas atau menerjemahkan halaman yang Anda pilih, teksnya dikirim ke layanan yang disiapkan untuk itu. Tanpa layanan tersebut, tidak ada yang dikirim.",
        "Paperlon mendownload bagian dari dirinya saat pertama kali dijalankan atau diperbarui, dan saat Anda pertama kali membuka file Word, Excel, atau PowerPoint. File Anda tidak ikut dikirim.",
        "Jika alamat web ditetapkan untuk konfigurasi Paperlon, konfigurasi dibaca dari sana setiap kali dijalankan. Tidak ada informasi tentang Anda atau dokumen Anda yang dikirim.",
        "Yang Anda bagikan atau kirim lewat email sampai ke tujuan yang Anda pilih.",
      ],
      note: "Seperti situs web mana pun, server yang dihubungi melihat alamat internet koneksi Anda.",
    },
  ],
  [
    "ja",
    {
      title: "プライバシーポリシー",
      promise: "Paperlonで読んだり書いたりする内容は、あなただけのものです。",
      stays: [
        "このデバイスに残るもの",
        "ドキュメント、署名、設定、開いたファイルの履歴です。アカウントは必要ありません。利用状況が集計されたり、見られたりすることもありません。",
      ],
      leaves: [
        "外に送られることがあるもの",
        "AIアシスタントが選択したページを要約または翻訳するとき、そのテキストは、このために設定されたサービスに送られます。サービスが設定されていなければ、何も送られません。",
        "初回の起動時と更新時、およびWord、Excel、PowerPointのファイルを初めて開くときに、Paperlonは必要な部品をダウンロードします。ファイルが送られることはありません。",
        "Paperlonの構成を読み込むウェブアドレスが設定されている場合は、起動のたびにそこから読み込みます。あなたやドキュメントに関する情報は送られません。",
        "共有したものやメールで送ったものは、あなたが選んだ相手に届きます。",
      ],
      note: "一般のウェブサイトと同じように、接続先のサーバーには、お使いの回線のIPアドレスが伝わります。",
    },
  ],
  [
    "ko",
    {
      title: "개인정보처리방침",
      promise: "Paperlon에서 읽고 쓰는 내용은 오직 사용자의 것입니다.",
      stays: [
        "이 기기에만 남는 것",
        "문서, 서명, 설정, 그리고 열어 본 파일의 목록입니다. 계정이 필요 없으며, 무엇을 하는지 아무도 집계하거나 지켜보지 않습니다.",
      ],
      leaves: [
        "기기 밖으로 나갈 수 있는 것",
        "AI 어시스턴트가 선택한 페이지를 요약하거나 번역할 때 그 텍스트는 이를 위해 설정된 서비스로 전송됩니다. 설정된 서비스가 없으면 아무것도 전송되지 않습니다.",
        "Paperlon은 처음 시작하거나 업데이트할 때, 그리고 Word, Excel, PowerPoint 파일을 처음 열 때 필요한 구성 요소를 다운로드합니다. 이때 파일은 전송되지 않습니다.",
        "Paperlon의 구성을 불러올 웹 주소가 설정되어 있으면 시작할 때마다 그곳에서 읽어 옵니다. 사용자나 문서에 관한 정보는 전송되지 않습니다.",
        "공유하거나 이메일로 보낸 것은 사용자가 보낸 곳으로 전달됩니다.",
      ],
      note: "여느 웹사이트와 마찬가지로, 연결되는 서버는 사용 중인 회선의 IP 주소를 볼 수 있습니다.",
    },
  ],
  [
    "pt",
    {
      title: "Política de Privacidade",
      promise: "O que lê e escreve no Paperlon é só seu.",
      stays: [
        "O que fica neste dispositivo",
        "Os seus documentos, assinaturas e definições, e a lista do que abriu. Não precisa de conta, e ninguém conta nem observa o que faz.",
      ],
      leaves: [
        "O que pode sair dele, e quando",
        "Quando o assistente de IA resume ou traduz páginas que escolheu, o texto delas é enviado para o serviço configurado para isso. Sem esse serviço, nada é enviado.",
        "O Paperlon transfere partes de si próprio quando é iniciado pela primeira vez ou atualizado, e quando abre pela primeira vez um ficheiro do Word, Excel ou PowerPoint. Os seus ficheiros não são enviados.",
        "Se tiver sido indicado um endereço web para a configuração do Paperlon, esta é lida a partir daí em cada arranque. Nada é enviado sobre si nem sobre os seus documentos.",
        "O que partilha ou envia por e-mail vai para onde o enviar.",
      ],
      note: "Como acontece com qualquer site, os servidores contactados veem o endereço de Internet da sua ligação.",
    },
  ],
  [
    "pt-BR",
    {
      title: "Política de Privacidade",
      promise: "O que você lê e escreve no Paperlon é só seu.",
      stays: [
        "O que fica neste dispositivo",
        "Seus documentos, assinaturas e configurações, e a lista do que você abriu. Não é preciso ter conta, e ninguém conta nem observa o que você faz.",
      ],
      leaves: [
        "O que pode sair dele, e quando",
        "Quando o assistente de IA resume ou traduz páginas que você escolheu, o texto delas é enviado ao serviço configurado para isso. Sem esse serviço, nada é enviado.",
        "O Paperlon baixa partes de si mesmo quando é iniciado pela primeira vez ou atualizado, e quando você abre pela primeira vez um arquivo do Word, Excel ou PowerPoint. Seus arquivos não são enviados.",
        "Se um endereço da web foi definido para a configuração do Paperlon, ela é lida de lá a cada início. Nada é enviado sobre você nem sobre seus documentos.",
        "O que você compartilha ou envia por e-mail vai para onde você enviar.",
      ],
      note: "Como em qualquer site, os servidores acessados veem o endereço de internet da sua conexão.",
    },
  ],
  [
    "ru",
    {
      title: "Политика конфиденциальности",
      promise: "То, что вы читаете и пишете в Paperlon, принадлежит только вам.",
      stays: [
        "Что остаётся на этом устройстве",
        "Ваши документы, подписи и настройки, а также список того, что вы открывали. Учётная запись не нужна, и никто не считает ваши действия и не следит за ними.",
      ],
      leaves: [
        "Что и когда может его покинуть",
        "Когда ИИ-помощник пересказывает или переводит выбранные вами страницы, их текст отправляется в сервис, который для этого настроен. Без такого сервиса ничего не отправляется.",
        "Paperlon загружает свои компоненты при первом запуске и обновлении, а также когда вы впервые открываете файл Word, Excel или PowerPoint. Ваши файлы при этом не отправляются.",
        "Если для конфигурации Paperlon указан веб-адрес, она считывается оттуда при каждом запуске. Никакие сведения о вас и ваших документах не отправляются.",
        "То, чем вы делитесь или что отправляете по почте, попадает туда, куда вы это отправили.",
      ],
      note: "Как и любой сайт, серверы, к которым идёт обращение, видят интернет-адрес вашего подключения.",
    },
  ],
  [
    "tr",
    {
      title: "Gizlilik Politikası",
      promise: "Paperlon’da okuduklarınız ve yazdıklarınız yalnızca size aittir.",
      stays: [
        "Bu cihazda kalanlar",
        "Belgeleriniz, imzalarınız, ayarlarınız ve açtığınız dosyaların listesi. Hesap gerekmez; ne yaptığınızı kimse saymaz ve izlemez.",
      ],
      leaves: [
        "Cihazdan neler, ne zaman çıkabilir",
        "Yapay zeka asistanı seçtiğiniz sayfaları özetlerken veya çevirirken bu sayfaların metni, bunun için ayarlanmış hizmete gönderilir. Böyle bir hizmet yoksa hiçbir şey gönderilmez.",
        "Paperlon, ilk kez başlatıldığında veya güncellendiğinde ve ilk kez bir Word, Excel ya da PowerPoint dosyası açtığınızda kendi parçalarını indirir. Dosyalarınız gönderilmez.",
        "Paperlon’un yapılandırması için bir web adresi ayarlanmışsa yapılandırma her başlangıçta oradan okunur. Siz veya belgeleriniz hakkında hiçbir şey gönderilmez.",
        "Paylaştıklarınız veya e-postayla gönderdikleriniz, sizin seçtiğiniz yere gider.",
      ],
      note: "Her web sitesinde olduğu gibi, bağlanılan sunucular bağlantınızın internet adresini görür.",
    },
  ],
  [
    "zh-Hant",
    {
      title: "隱私權政策",
      promise: "您在 Paperlon 中閱讀和撰寫的內容，只屬於您自己。",
      stays: [
        "留在這部裝置上的內容",
        "您的文件、簽名和設定，以及您開啟過的檔案清單。不需要帳號，也沒有人會統計或監看您的操作。",
      ],
      leaves: [
        "哪些內容可能離開裝置，以及何時離開",
        "AI 助理為您選取的頁面製作摘要或翻譯時，會將頁面文字傳送到為此設定的服務。如果沒有設定服務，就不會傳送任何內容。",
        "Paperlon 會在首次啟動或更新時，以及您首次開啟 Word、Excel 或 PowerPoint 檔案時，下載自身所需的元件。您的檔案不會隨之傳送。",
        "如果已為 Paperlon 的組態設定網址，每次啟動時都會從該處讀取。不會傳送任何與您或您的文件有關的資訊。",
        "您分享或以電子郵件寄出的內容，會送到您指定的對象。",
      ],
      note: "與任何網站一樣，連線的伺服器會看到您網路連線的 IP 位址。",
    },
  ],
  [
    "zh-Hans",
    {
      title: "隐私政策",
      promise: "您在 Paperlon 中阅读和撰写的内容，只属于您自己。",
      stays: [
        "留在这台设备上的内容",
        "您的文档、签名和设置，以及您打开过的文件列表。无需账号，也没有人会统计或查看您的操作。",
      ],
      leaves: [
        "哪些内容可能离开设备，以及何时离开",
        "AI 助手为您选择的页面生成摘要或翻译时，会将页面文字发送到为此设置的服务。如果没有设置服务，则不会发送任何内容。",
        "Paperlon 会在首次启动或更新时，以及您首次打开 Word、Excel 或 PowerPoint 文件时，下载自身所需的组件。您的文件不会随之发送。",
        "如果已为 Paperlon 的配置设置网址，每次启动时都会从该处读取。不会发送任何与您或您的文档有关的信息。",
        "您分享或通过电子邮件发送的内容，会送达您指定的对象。",
      ],
      note: "与任何网站一样，所连接的服务器会看到您网络连接的 IP 地址。",
    },
  ],
]);
