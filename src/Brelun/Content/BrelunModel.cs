namespace Brelun.Content;

[Pending]
public partial class BrelunModel : Component;
