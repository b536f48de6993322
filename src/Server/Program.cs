var app = WebApplication.CreateBuilder(args).Build();
app.MapGet("/", () => "Thornmaw");
app.Run();
